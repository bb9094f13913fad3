#include "game/framework/crypt/crypt_misc.h"

#include <gtest/gtest.h>

#include "engine/cipher.h"
#include "engine/files.h"
#include "engine/log.h"
#include "game/actions/framework/convert_utility.h"
#include "game/actions/framework/crypt_utility.h"
#include "game/framework/crypt/hash_misc.h"
#include "game/framework/crypt/key_system.h"
#include "testing/folder.h"

namespace VX::Common {
namespace {
using namespace HXBase::Utility;
constexpr std::string_view key = "0123456789abcdef", iv = "fedcba9876543210";

// What is expected was made with the openssl program.
TEST(Crypt, SpeaksAsItsPeersDo) {
  EXPECT_EQ(ConvertUtility::ConvertHexToString(CryptMisc::Encrypt(7, key, iv)), "fb8e5a47da93fb48fa72fcae77894089");
  EXPECT_EQ(CryptMisc::Decrypt(CryptMisc::Encrypt(1.5f, key, iv), key, iv), std::string("\0\0\xc0\x3f", 4));
  EXPECT_EQ(CryptMisc::EncryptStr("花 song", key), "r+uc8iDUFmsQ5KXABjhnAw==");
  EXPECT_EQ(CryptMisc::DecryptStr("r+uc8iDUFmsQ5KXABjhnAw==", key), "花 song");
  EXPECT_EQ(ConvertUtility::ConvertHexToString(CryptMisc::CryptStrGenerateIV(key)), "cc7afb25569bcd557ab0895199c37de1");
  EXPECT_EQ(CryptUtility::DecryptSaveData(CryptUtility::EncryptWithEncodeUtf8("花", key, iv), key, iv), "花");
}

TEST(Crypt, PutsItsFirstBlockInFront) {
  const std::string once = CryptUtility::Encrypt("花", key);
  EXPECT_NE(once, CryptMisc::EncryptAutoIV("花", key));
  EXPECT_EQ(CryptMisc::DecryptAutoIV(once, key), "花");
  EXPECT_EQ(CryptUtility::DecryptBytes(Cipher::FromBase64(once), key), "花");
  EXPECT_EQ(CryptMisc::EncryptAutoIV("", key).size(), 44u);
  EXPECT_EQ(CryptMisc::DecryptAutoIV(Cipher::ToBase64(iv), key), "");
  EXPECT_EQ(CryptUtility::Encrypt({}, key) + CryptUtility::Decrypt({}, key), "");

  // One of 256 random texts would have a valid end with the wrong key.
  const std::string sealed = std::string(iv) + CryptUtility::EncryptWithEncodeUtf8("花", key, iv);
  EXPECT_EQ(CryptUtility::DecryptBytes(sealed, key), "花");
  EXPECT_ANY_THROW(CryptUtility::DecryptBytes(sealed, iv));
  EXPECT_ANY_THROW(CryptUtility::Decrypt("not Base64!", key));
  EXPECT_ANY_THROW(CryptMisc::EncryptAutoIV("花", "short"));
  EXPECT_ANY_THROW(CryptMisc::EncryptStr("花", "short"));
}

TEST(Crypt, HashesTextsAndFiles) {
  const TestFolder folder;
  using enum HashMisc::Algorithm;
  EXPECT_EQ(HashMisc::StrHash(SHA1, "花"), "9be4611e164ba0e59236ee4b6b776403b6f42389");
  EXPECT_EQ(HashMisc::StrHash(Md5, "花"), "22dbba75b9b0c6e15eca0b726ef57807");
  const std::string large(200'000, 'x');
  Files::Write(Files::Saved("large"), large);
  EXPECT_EQ(HashMisc::FileHash(SHA1, Files::Saved("large")), HashMisc::StrHash(SHA1, large));
  const int errors = LoggedErrors();
  EXPECT_EQ(HashMisc::FileHash(Md5, Files::Saved("missing")) + HashMisc::FileHash(Md5, folder.path), "");
  EXPECT_EQ(LoggedErrors(), errors + 2);
  EXPECT_EQ(ConvertUtility::ConvertStringToHex("0aFf5"), "\x0a\xff");
  EXPECT_ANY_THROW(ConvertUtility::ConvertStringToHex("0g"));
}

TEST(KeySystem, KeepsSecretsAndTellsWhatIsMissing) {
  const TestFolder folder;
  EXPECT_EQ(KeySystem::Get("device").errorCode, KeySystemErrorCode::ItemNotFound);
  EXPECT_EQ(KeySystem::Delete("device"), KeySystemErrorCode::ItemNotFound);
  EXPECT_EQ(KeySystem::Set("device", "secret"), KeySystemErrorCode::None);
  EXPECT_FALSE(KeySystem::DeleteAll().result);
  EXPECT_EQ(KeySystem::Get("device").result, "secret");
  for (const std::string& path : Files::List(folder.path))
    EXPECT_EQ(Files::Read(path).value_or("").find("secret\""), std::string::npos);  // a copy may just be renamed
  EXPECT_EQ(KeySystem::Delete("device"), KeySystemErrorCode::None);
  EXPECT_FALSE(KeySystem::Get("device").result);
}
}  // namespace
}  // namespace VX::Common

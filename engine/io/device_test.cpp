#include "engine/device.h"

#include <SDL2/SDL_hints.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <unistd.h>

#include <ctime>
#include <filesystem>

#include "engine/cipher.h"
#include "engine/files.h"
#include "engine/job.h"
#include "testing/folder.h"

using namespace engine;

namespace {
TEST(Device, TurnsOnlyToTheSidesThatMayBeUp) {
  Device::AllowSidesUp(true, false);
  EXPECT_STREQ(SDL_GetHint(SDL_HINT_ORIENTATIONS), "LandscapeLeft ");
  Device::AllowSidesUp(true, true);
  EXPECT_STREQ(SDL_GetHint(SDL_HINT_ORIENTATIONS), "LandscapeLeft LandscapeRight");
}
TEST(Device, KeepsSecretsFromOthers) {
  const TestFolder folder;
  EXPECT_EQ(Device::GetSecret("id"), std::nullopt);
  ASSERT_TRUE(Device::SetSecret("id", "plain words"));
  ASSERT_TRUE(Device::SetSecret("other", "plain words"));
  EXPECT_EQ(Device::GetSecret("id"), "plain words");
  AwaitWrites();
  EXPECT_EQ(Files::List(folder.path).size(), 4u);  // key and secrets, each twice
  for (const std::string& path : Files::List(folder.path)) {
    EXPECT_EQ(int(std::filesystem::status(path).permissions()), 0600) << path;
    EXPECT_EQ(Files::Read(path)->find("plain"), std::string::npos);
  }
  EXPECT_TRUE(Device::RemoveSecret("id"));
  EXPECT_EQ(Device::GetSecret("id"), std::nullopt);
  EXPECT_EQ(Device::GetSecret("other"), "plain words");

  AwaitWrites();
  for (const std::string& path : Files::List(folder.path)) Files::Remove(path);  // while the program runs
  EXPECT_TRUE(Device::SetSecret("id", "new"));
  AwaitWrites();
  EXPECT_EQ(Files::List(folder.path).size(), 4u);
}
TEST(Device, KnowsALostSecretFromOneThatWasNeverThere) {
  const TestFolder folder;
  Files::Write(Files::Saved("secrets.json"), R"([{"name": "id", "text": "00"}])");
  Files::Write(Files::Saved("secrets.key/a folder"), "the key cannot be read at the moment");
  EXPECT_EQ(Device::StateOfSecret("id"), SafeFile::State::Unreadable);
  EXPECT_EQ(Device::StateOfSecret("other"), SafeFile::State::Missing);
  EXPECT_FALSE(Device::SetSecret("id", "new"));
  Files::Remove(Files::Saved("secrets.key"));
  EXPECT_EQ(Device::StateOfSecret("id"), SafeFile::State::Damaged);
  EXPECT_TRUE(Device::SetSecret("id", "new"));
  EXPECT_EQ(Device::GetSecret("id"), "new");
}

TEST(Device, KnowsWhereTheDesktopKeepsPictures) {
  const TestFolder folder;
  const std::string home = folder.path + "home";
  setenv("HOME", home.c_str(), 1);
  unsetenv("XDG_CONFIG_HOME");
  EXPECT_EQ(Device::PictureFolder(), home + "/Pictures");
  const std::pair<const char*, std::string> all[] = {
      {"XDG_MUSIC_DIR=\"$HOME/音樂\"\nXDG_PICTURES_DIR=\"$HOME/圖片\"\n", home + "/圖片"},
      {"XDG_PICTURES_DIR=\"/media/photos\"\n", "/media/photos"},
      {"# XDG_PICTURES_DIR=\"$HOME/old\"\nXDG_PICTURES_DIR=", home + "/Pictures"}};
  for (const auto& [names, pictures] : all) {
    ASSERT_TRUE(Files::Write(home + "/.config/user-dirs.dirs", names));
    EXPECT_EQ(Device::PictureFolder(), pictures) << names;
  }
}
TEST(Device, OnlyOneProgramHasTheSavedFiles) {
  const TestFolder folder;
  ASSERT_TRUE(Files::Write(Files::Saved("in_use"), ""));
  const int other = ::open(Files::Saved("in_use").c_str(), O_RDWR);
  ASSERT_EQ(::flock(other, LOCK_EX), 0);
  EXPECT_FALSE(Device::ClaimSavedFiles());
  ::close(other);
  Files::Write(Files::Saved("deep/song.12-3.part"), "half of i");
  EXPECT_TRUE(Device::ClaimSavedFiles());
  EXPECT_EQ(Files::List(Files::Saved("deep")).size(), 0u) << "a killed program has left it";
  EXPECT_TRUE(Device::ClaimSavedFiles());
}

TEST(Device, RemembersWhatIsToCome) {
  const TestFolder folder;
  const int64_t now = std::time(nullptr);
  Device::Notify({1, now + 1000, "a", "first"});
  Device::Notify({1, now + 2000, "a", "second"});
  Device::Notify({2, now - 1, "b", "over"});
  Device::Notify({3, now + 1000, "c", ""});
  Device::CancelNotice(3);
  ASSERT_EQ(Device::Notices().size(), 1u);
  EXPECT_EQ(Device::Notices()[0].text, "second");
  AwaitWrites();
  EXPECT_NE(Files::Read(Files::Saved("notices.json"))->find("second"), std::string::npos);
  Device::CancelNotices();
  EXPECT_EQ(Device::Notices().size(), 0u);
}

TEST(Device, NamesThings) {
  const std::string id = Device::NewId();
  EXPECT_EQ(id.size(), 32u);
  EXPECT_NE(id, Device::NewId());
  Device::Copy("花");
  EXPECT_EQ(Device::Copied(), "花");
  EXPECT_GT(Device::Describe().megabytes, 0);
  EXPECT_FALSE(Device::Describe().processor.empty());
}

TEST(Preferences, StayAsTheyWereWhenOneIsRefused) {
  const TestFolder folder;
  EXPECT_EQ(Preferences::Get("a"), std::nullopt);
  EXPECT_TRUE(Preferences::Set("a", "1\n\"花\""));
  EXPECT_TRUE(Preferences::Set("b", "2"));
  EXPECT_TRUE(Preferences::Set("a", "3\n\"花\""));
  const std::string stored = *Files::Read(Files::Saved("preferences.json"));
  const std::string inTheWay = folder.path.substr(0, folder.path.size() - 1);
  AwaitWrites();
  ASSERT_TRUE(Files::Remove(folder.path));
  Files::Write(inTheWay, "a file where the folder was");
  EXPECT_FALSE(Preferences::Set("b", "4"));
  Files::Remove(inTheWay);
  EXPECT_EQ(Preferences::Get("a"), "3\n\"花\"");
  EXPECT_EQ(Preferences::Get("b"), "2");
  EXPECT_NE(stored.find("花"), std::string::npos);
}

TEST(Preferences, PutADamagedFileAside) {
  const TestFolder folder;
  const std::string path = Files::Saved("preferences.json");
  Files::Write(path, "[{\"name\": \"a\", \"te");
  EXPECT_EQ(Preferences::Get("a"), std::nullopt);
  EXPECT_TRUE(Preferences::Set("b", "1"));
  EXPECT_EQ(Files::Read(path + ".broken"), "[{\"name\": \"a\", \"te");
}

TEST(Cipher, SpeaksTheStandards) {
  using namespace Cipher;
  EXPECT_EQ(Md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(Sha1("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
  EXPECT_EQ(ToHex(Derive("password", "salt", 2, 20)), "ea6c014dc72d6f8ccd1ed92ace1d41f0d8de8957");
  const std::string key = FromHex("2b7e151628aed2a6abf7158809cf4f3c"), iv = FromHex("000102030405060708090A0B0C0D0E0F"),
                    text = FromHex("6bc1bee22e409f96e93d7e117393172a"), hidden = Encrypt(text, key, iv);
  EXPECT_EQ(ToHex(hidden).substr(0, 32), "7649abac8119b246cee98e9b12e9197d");
  EXPECT_EQ(hidden.size(), 32u);
  EXPECT_EQ(Decrypt(hidden, key, iv), text);
  EXPECT_EQ(Decrypt(Encrypt("", key, iv), key, iv), "");
  EXPECT_ANY_THROW(Decrypt(hidden.substr(1), key, iv));
  EXPECT_ANY_THROW(Encrypt(text, "short", iv));
}

TEST(Cipher, OpensOnlyWhatNobodyChanged) {
  const std::string key = Cipher::Random(32), sealed = Cipher::Seal("words", key, "name");
  EXPECT_EQ(Cipher::Open(sealed, key, "name"), "words");
  EXPECT_ANY_THROW(Cipher::Open(sealed, key, "another"));
  EXPECT_ANY_THROW(Cipher::Open(sealed, Cipher::Random(32), "name"));
  EXPECT_ANY_THROW(Cipher::Open("cut", key, "name"));
  for (const size_t at : {size_t(0), size_t(14), sealed.size() - 1}) {
    std::string changed = sealed;
    changed[at] ^= 1;
    EXPECT_ANY_THROW(Cipher::Open(changed, key, "name"));
  }
}

TEST(Cipher, WritesBytesAsText) {
  for (const auto& [bytes, text] : {std::pair("", ""), {"a", "YQ=="}, {"ab", "YWI="}, {"abc", "YWJj"}}) {
    EXPECT_EQ(Cipher::ToBase64(bytes), text);
    EXPECT_EQ(Cipher::FromBase64(text), bytes);
  }
  for (const char* broken : {"YQ=", "YQ", "Y===", "Y=Q=", "YW!j", "===="}) EXPECT_ANY_THROW(Cipher::FromBase64(broken));
  EXPECT_EQ(Cipher::ToHex("\x0a\xff"), "0aff");
  EXPECT_ANY_THROW(Cipher::FromHex("0g"));
}
}  // namespace

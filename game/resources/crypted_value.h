// Scrambles the cells of tables and the bytes of bundles and pictures. This only hides them from a casual look and is
// no protection. The packer writes the files of the resource server with the same functions.
#pragma once

#include "game/framework/sqlite_database.h"

namespace Live {
namespace CryptedValue {
// The result consists of hexadecimal digits. Equal texts with equal numbers give equal results; without a number each
// result differs.
std::string cryptString(std::string_view text, int number = 0);
std::string decryptString(std::string_view crypted);
// These two scramble the bytes, each in its own way; a second call restores them.
void XORLenZebra(std::string& bytes);
void XORLenCustom(std::string& bytes);
}  // namespace CryptedValue

// A database with scrambled names and cells: the file lists, the master data and the local save.
class CryptDatabase : public VX::VX_SQLiteDatabaseImple, public VX::VX_SQliteDatabaseCrypt {
 public:
  static constexpr int seed = 0x5a;
  std::string Encrypt(std::string_view text) const override { return CryptedValue::cryptString(text, seed); }
  std::string Decrypt(std::string_view text) const override { return CryptedValue::decryptString(text); }

 protected:
  const VX::VX_SQliteDatabaseCrypt* CryptLogic() const override { return this; }
};
template <class S> using CryptDatabaseBase = VX::VX_SQLiteDatabase<S, CryptDatabase>;
}  // namespace Live

// This game's files on its resource server: their names, where they lie, and how they are stored.
//
//   bundle, picture   its bytes are hidden (CryptedValue::XORLenZebra)
//   JSON, CSV, bytes  the first file of a zip archive with the password of the settings
//   text              as it is
#pragma once

#include <optional>

#include "engine/fields.h"
#include "game/resources/loading/resource_manager_logic_base.h"

namespace Live {
class ResourceManagerLogic final : public VX::VX_ResourceManagerLogicBase {
 public:
  static constexpr int LowStorageWarningMB = 50;

  ResourceManagerLogic();
  const VX::ServerAssetData* GetServerAssetData(const std::string& assetKey) override;
  const VX::LocalAssetData* GetLocalAssetData(const std::string& assetKey) override;
  bool RemoveLocalAssetData(const std::string& assetKey) override;
  std::string GetLocalFilePath(const std::string& assetKey) const override;
  std::vector<std::string> InPackages(std::vector<std::string> assetKeys) const override;
  Task GetServerFileAndUpdateLocalAssetData(VX::ServerAssetData file, std::function<void(VX::DownloadError)> done,
                                            VX::DownloadProgress progress) override;
  bool ShowResourceDownloadErrorDialog(const VX::DownloadError& error,
                                       std::function<void(bool isAgain)> answer) override;
  Bundle::Decode ConvertBundle() const override;
  Bundle::Decode ConvertTexture() const override;

  // Names, the same on the server and on the device.
  static std::string GetFileName(std::string_view path);  // the SHA-1 of the path in small letters
  static std::string GetResourceUrlFileName(const std::string& assetKey);
  static std::string GetResourceSqliteFileName();  // of the list of all files
  static constexpr const char* masterDataFileName = "711063177200640571103e5a381c";
  // Addresses.
  static std::string GetResourceUrlBy(const std::string& assetKey);
  static std::string GetResourceSqliteDatabaseUrl();
  static std::string GetMasterDataSqliteDatabaseUrl();

  // Downloads a file and checks its hash. The file at `path` is replaced only by a valid one. `done` is called once.
  // Ending the task cancels the download, and so does an answer that is much larger than `size` bytes.
  static Task DownloadFile(std::string url, std::string hash, int64_t size, std::string path,
                           std::function<void(VX::DownloadError)> done, VX::DownloadProgress progress = nullptr);
  // Downloads a file of unknown size that no list names, and checks it like DownloadFile. The host shows the progress.
  static Task DownloadDatabase(std::string url, std::string hash, std::string path,
                               std::function<void(VX::DownloadError)> done);
  // Moves a file to where one of the game belongs, even if something has left a folder there.
  static bool PutInPlace(const std::string& from, const std::string& path);

  // The contents of a downloaded text; nothing when it is missing, empty or damaged. A damaged file is deleted, so that
  // it is downloaded again.
  static std::optional<std::string> GetTextFileBytes(const std::string& path);
  static std::optional<std::string> GetTextFileStr(const std::string& path);
  template <class T> static std::optional<T> GetJsonToClass(const std::string& path) {
    const auto text = GetTextFileStr(path);
    std::optional<T> value;
    if (text && !FromJson(*text, value.emplace(), path)) value.reset();
    return value;
  }
};
}  // namespace Live

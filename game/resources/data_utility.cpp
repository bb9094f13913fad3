#include "game/resources/data_utility.h"

#include <filesystem>

#include "game/resources/file_manager.h"

namespace Live {
void DataUtility::DeleteCache() {
  ServerFileManager::RemoveInstance();
  LocalFileManager::RemoveInstance();
  for (const std::string& path : {ServerFileManager::DbFilePath(), LocalFileManager::DbFilePath()})
    Database::Remove(path);
  std::error_code none;
  const std::filesystem::directory_iterator entries(LocalFileManager::FilePathBase(), none);
  for (const auto& entry : entries)
    if (!entry.path().filename().string().starts_with("builtin")) Files::Remove(entry.path());
}
}  // namespace Live

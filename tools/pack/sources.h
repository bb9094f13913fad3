// The files in content/, which is the current folder: how each is packed, and whether it has changed.
#pragma once

#include <filesystem>

#include "tools/pack/package.h"

namespace pack {
using Import = void (*)(const std::string& file, Package& into);
Import ImporterOf(const std::string& source);  // none: nobody knows files of this ending
bool IsSoundFile(const std::filesystem::path& file);
bool IsPictureFile(const std::filesystem::path& file);
bool IsTextFile(const std::string& file);  // the game reads it by itself
bool IsDocument(const std::string& file);  // may name classes of the game
bool IsTake(const std::string& file);      // becomes a text that a live reads

// The path of the packed file without ending. All sources with the same name in a folder are packed into one.
std::string NameOfPacked(const std::filesystem::path& source);

// A stamp changes when a source or a file that is packed with it has changed; `others` do not count.
std::string StampOf(const std::filesystem::path& source, const std::set<std::string>& others = {});
std::string StampOfSources();  // of all
// Documents are checked with the classes of the game; pictures only depend on the packer.
std::string StampOfPacker(bool readsDocuments);
}  // namespace pack

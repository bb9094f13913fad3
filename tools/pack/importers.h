// The importers convert source files. Each one has a file of its own, and sources.cpp knows which files each one takes.
#pragma once

#include <set>
#include <string>

#include "tools/pack/package.h"

namespace pack {
void ImportModel(const std::string& file, Package& into);        // glTF: textures, materials, meshes, a template, clips
inline constexpr const char* kMaterialRules = "materials.json";  // beside models: how their materials are drawn
void ImportPicture(const std::string& file, Package& into);      // PNG, JPEG
inline constexpr const char* kPictureRules = "pictures.json";    // beside pictures: their scale
void AddPicture(const std::string& name, const struct PictureFile& picture, Package& into, float scale = 1);
void ImportDrawings(const std::string& folder, Package& into);  // SVG: an atlas with its sprites
void ImportCues(const std::string& file, Package& into);        // WAV, Opus: a cue sheet
std::set<std::string> CuesIn(const std::string& sheet);         // the names of its cues
// The game's table of all cues.
inline constexpr const char* kCueTable = "sound/multipulcuesheet.csv";
// Scenes, templates, materials, controllers, shaders, texts.
void ImportDocument(const std::string& file, Package& into);
void CheckText(const std::string& file);  // checks a text that the game reads itself: JSON must be valid
}  // namespace pack

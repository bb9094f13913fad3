// Packs single pictures, and folders whose pictures share atlas textures.
#include <algorithm>
#include <filesystem>
#include <numeric>
#include <set>

#include "engine/files.h"
#include "engine/log.h"
#include "engine/render/asset_formats.h"
#include "tools/pack/concurrency.h"
#include "tools/pack/importers.h"
#include "tools/pack/media/painting.h"
#include "tools/pack/mistakes.h"

namespace fs = std::filesystem;

namespace pack {
namespace {
// The settings in atlas.json.
struct Atlas {
  float scale = 1;         // pixels per canvas unit
  bool alsoWhite = false;  // also makes white copies, NAME-white, of drawings with currentColor
  bool hasSmaller = true;  // also stores smaller copies, for sprites that are scaled down
  bool isPng = false;      // smaller files, for downloads, which take longer to load
  FIELDS(Atlas, scale, alsoWhite, hasSmaller, isPng)
};
struct PictureRules {
  float scale = 1;  // as in Atlas
  FIELDS(PictureRules, scale)
};
struct Item {
  std::string file, name, color;
  Painting painting;
  engine::vec4 border{0};  // left, bottom, right, top
  int x = 0, y = 0;
  size_t page = 0;
};
constexpr int kPage = 2048;

bool IsDrawing(const fs::path& file) { return file.extension() == ".svg"; }

std::vector<Item> FindItems(const std::string& folder, const Atlas& atlas, const std::set<std::string>& others) {
  std::vector<Item> items;
  std::set<fs::path> shown(others.begin(), others.end());  // pictures that drawings contain get no sprites of their own
  for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
    const fs::path& file = entry.path();
    const std::string ending = file.extension();
    if (ending != ".svg" && ending != ".png" && ending != ".jpg") continue;
    items.push_back({file, file.stem(), {}, {}, {}});
    if (!IsDrawing(file)) continue;
    const Drawing drawing(file);
    for (const std::string& link : drawing.Links()) shown.insert((file.parent_path() / link).lexically_normal());
    if (atlas.alsoWhite && drawing.UsesCurrentColor())
      items.push_back({file, file.stem().string() + "-white", "#fff", {}, {}});
  }
  std::erase_if(items, [&](const Item& item) { return shown.contains(item.file); });
  return items;
}

void Read(Item& item, const Atlas& atlas) {
  if (!IsDrawing(item.file)) {
    item.painting = ReadPicture(item.file);
  } else {
    const Drawing drawing(item.file);
    item.painting = drawing.Draw(atlas.scale, item.color);
    item.border = drawing.Border() * atlas.scale;
  }
  if (std::max(item.painting.width, item.painting.height) > kPage - 32) engine::Fail("it is too large for an atlas");
}

// Places the pictures on pages, the highest one first, each at the lowest possible position. They are centred in cells
// whose sides are multiples of 8, so that the smaller copies do not mix neighbours. Returns the sizes of the pages.
std::vector<engine::vec2> Place(std::vector<Item>& items, int gap) {
  const auto cells = [gap](int size) { return (size + 2 * gap + 7) / 8; };
  std::vector<Item*> order;
  int area = 0, width = 8;
  for (Item& item : items) {
    order.push_back(&item);
    area += cells(item.painting.width) * cells(item.painting.height);
    width = std::max(width, cells(item.painting.width));
  }
  std::ranges::stable_sort(order, std::greater(), [](const Item* item) { return item->painting.height; });
  while (width < kPage / 8 && width * width < area) width = std::min(width * 5 / 4, kPage / 8);
  std::vector<engine::vec2> pages;
  std::vector<int> ends;  // the used height of each column
  for (Item* item : order) {
    const int wide = cells(item->painting.width), high = cells(item->painting.height);
    int x = 0, y = kPage;
    for (int at = 0; at + wide <= int(ends.size()); ++at) {
      const int foot = *std::max_element(&ends[size_t(at)], &ends[size_t(at)] + wide);
      if (foot < y) x = at, y = foot;
    }
    if (y + high > kPage / 8) {
      pages.emplace_back(0);
      ends.assign(size_t(width), 0);
      x = y = 0;
    }
    std::fill_n(&ends[size_t(x)], wide, y + high);
    item->page = pages.size() - 1;
    item->x = x * 8 + gap;
    item->y = y * 8 + gap;
    pages.back() = glm::max(pages.back(), engine::vec2(x + wide, y + high) * 8.0f);
  }
  return pages;
}

// Repeats the outermost pixels around the picture, so that its neighbours do not bleed into it.
void Put(const Item& item, Painting& page, int gap) {
  const Painting& from = item.painting;
  for (int y = -gap; y < from.height + gap; ++y)
    for (int x = -gap; x < from.width + gap; ++x)
      std::copy_n(from.At(std::clamp(x, 0, from.width - 1), std::clamp(y, 0, from.height - 1)), 4,
                  page.At(item.x + x, item.y + y));
}

// Textures begin with the lowest row.
void Append(std::string& bytes, const Painting& page) {
  for (int y = page.height; y-- > 0;)
    bytes.append(reinterpret_cast<const char*>(page.At(0, y)), size_t(page.width) * 4);
}
}  // namespace

void ImportDrawings(const std::string& folder, Package& into) {
  const auto atlas = ReadRules<Atlas>(folder + "/atlas.json");
  std::vector<Item> items = FindItems(folder, atlas, into.others ? *into.others : std::set<std::string>());
  ForAll(items.size(), [&](size_t i) {
    try {
      Read(items[i], atlas);
    } catch (const std::exception& e) {
      Mistake(items[i].file, e.what());
    }
  });
  std::erase_if(items, [](const Item& item) { return item.painting.pixels.empty(); });
  std::ranges::sort(items, {}, &Item::name);

  const int levels = atlas.hasSmaller ? 4 : 1, gap = atlas.hasSmaller ? 8 : 2;
  const std::vector<engine::vec2> pages = Place(items, gap);
  for (size_t i = 0; i < pages.size(); ++i) {
    Painting page(int(pages[i].x), int(pages[i].y));
    for (const Item& item : items)
      if (item.page == i) Put(item, page, gap);
    const std::string name = "page " + std::to_string(i);
    if (atlas.isPng) {
      into.Add("texture", name, engine::ToJson(engine::PackedTexture{.scale = atlas.scale}), page.ToPng());
      continue;
    }
    const std::string about = engine::ToJson(
        engine::PackedTexture{.width = page.width, .height = page.height, .levels = levels, .scale = atlas.scale});
    std::string bytes;
    for (int level = 0; level < levels; ++level) {
      if (level) page = page.Half();
      Append(bytes, page);
    }
    into.Add("texture", name, about, bytes);
  }
  for (const Item& item : items) {
    const Painting& its = item.painting;
    engine::PackedSprite sprite{"@page " + std::to_string(item.page)};
    sprite.pixels = {item.x, pages[item.page].y - float(item.y + its.height), its.width, its.height};
    sprite.border = item.border;
    sprite.scale = atlas.scale;
    into.Add("sprite", item.name, engine::ToJson(sprite), "");
  }
}

void AddPicture(const std::string& name, const PictureFile& picture, Package& into, float scale) {
  engine::PackedSprite sprite{"@" + name};
  sprite.pixels = {0, 0, picture.width, picture.height};
  sprite.scale = scale;
  const engine::PackedTexture texture{.width = picture.width, .height = picture.height, .scale = scale};
  into.Add("texture", name, engine::ToJson(texture), picture.bytes);
  into.Add("sprite", name, engine::ToJson(sprite), "");
}
void ImportPicture(const std::string& file, Package& into) {
  const Painting picture = ReadPicture(file);
  const std::string rules = fs::path(file).parent_path() / kPictureRules;
  AddPicture(fs::path(file).stem(), {engine::Files::Read(file).value_or(""), picture.width, picture.height}, into,
             fs::exists(rules) ? ReadRules<PictureRules>(rules).scale : 1);
}
}  // namespace pack

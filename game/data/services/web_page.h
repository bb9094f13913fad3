// Reads the pages of the game's server: headings, paragraphs, lists, pictures and links. Everything else of a page,
// scripts among it, is left out.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/framework/words.h"

namespace Live {
struct PageBlock {
  enum Kind { Heading, SmallHeading, Paragraph, Item, Picture };
  Kind kind = Paragraph;
  std::string text;  // without tags; of a picture, its address
  std::string link;  // the address that a tap opens; empty: none
  bool operator==(const PageBlock&) const = default;
};
std::vector<PageBlock> ReadPage(std::string_view html);

// The address to which a link of a page leads. Empty when it leaves the server of the page.
std::string AddressOfLink(const std::string& page, const std::string& link);
}  // namespace Live

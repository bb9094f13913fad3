// Reads the pages of the game's server. Everything that is not listed here, scripts among it, is left out:
//
//   <h1> <h2> <p> <li> <a href="..."> <img src="...">
//   <details><summary><small>note</small> Title</summary> ... </details>              unfolds when it is tapped
//   <tr><img src="..."> Name <small>note</small> <b>12%</b></tr>                       a row of a list
//   <tr><th>Label</th> Words</tr>                                                     a fact
//   <tr><th>UR</th> <meter value="0.03"></meter> <b>3%</b></tr>                        a share, as long as it is large
//   <figure><img src="..."><th>UR</th> Name <small>note</small> <p>words</p></figure>  a picture with its story beside
//   it
//   <form action="..."> <input name="code" placeholder="Label"> <button>Send</button>
//   <data value="WRD70070020" about="WRD41010001"></data>     a message of the game; the second one is its {0}, if any
//
// The source of a picture is an address on the same server, or "card:10401" or "idol:5": a picture that the game has.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/fields.h"
#include "game/framework/words.h"

namespace Live {
struct PageBlock {
  enum Kind { Heading, SmallHeading, Paragraph, Item, Picture, Fold, Input, Submit, Row, Fact, Share, Figure };
  Kind kind = Paragraph;
  std::string text;                      // without tags
  std::string link;                      // the address that a tap opens; empty: none
  std::string picture;                   // its address
  std::string mark, note, value, words;  // an input has its name as mark; without a text it is a hidden one
  float share = 0;                       // 0 to 1
  std::string id;                        // of a fold, whose object gets it as its name
  std::vector<PageBlock> inside;         // of a fold
  bool operator==(const PageBlock&) const = default;
};
NAMES(PageBlock::Kind, Heading, SmallHeading, Paragraph, Item, Picture, Fold, Input, Submit, Row, Fact, Share, Figure)

std::vector<PageBlock> ReadPage(std::string_view html);

// The address to which a link of a page leads. Empty when it leaves the server of the page.
std::string AddressOfLink(const std::string& page, const std::string& link);
}  // namespace Live

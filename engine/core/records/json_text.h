// Parses JSON with simdjson, and finds the lines of its values.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include <simdjson.h>

namespace engine {
namespace dom = simdjson::dom;

struct ParsedText {
  std::string file, text;
  dom::document tape;
};
struct JsonPart {
  std::shared_ptr<const ParsedText> in;
  dom::element element;
  std::vector<uint32_t> steps;  // the path from the root: in each step the index of a member or an element
};

JsonPart Parse(std::string_view text, std::string_view file);  // throws an exception that names the line of a mistake
void ForgetLargeParsers();                                     // frees their memory
void AppendText(std::string& json, std::string_view text);     // in quotes
// "screens/home.json:42: ", or nothing for a text without a file. Without `steps` it is the place of the syntax error.
std::string PlaceIn(const ParsedText& text, const std::vector<uint32_t>* steps);
}  // namespace engine

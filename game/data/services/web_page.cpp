#include "game/data/services/web_page.h"

#include <algorithm>
#include <cstdlib>

#include "engine/format.h"
#include "game/data/texts/message_manager.h"

namespace Live {
namespace {
constexpr size_t kMostBlocks = 500;

std::string Plain(std::string_view text) {
  static constexpr std::pair<std::string_view, std::string_view> entities[] = {
      {"&lt;", "<"}, {"&gt;", ">"}, {"&quot;", "\""}, {"&#39;", "'"}, {"&nbsp;", " "}, {"&amp;", "&"}};
  std::string plain;
  for (size_t at = 0; at < text.size();) {
    const auto entity =
        std::ranges::find_if(entities, [&](const auto& one) { return text.substr(at).starts_with(one.first); });
    if (entity != std::end(entities)) {
      plain += entity->second;
      at += entity->first.size();
    } else if (const char c = text[at++]; std::string_view(" \t\r\n").find(c) == std::string_view::npos) {
      plain += c;
    } else if (!plain.empty() && plain.back() != ' ' && plain.back() != '\n') {
      plain += ' ';
    }
  }
  return plain;
}

std::string Attribute(std::string_view tag, std::string_view name) {
  const std::string begin = " " + std::string(name) + "=\"";
  const size_t at = tag.find(begin);
  if (at == tag.npos) return {};
  const std::string_view value = tag.substr(at + begin.size());
  return Plain(value.substr(0, value.find('"')));
}

std::string MessageOf(const std::string& id, const std::string& about) {
  const auto messages = MessageManager::Instance();
  const std::string message = id.empty() ? "" : messages->GetRawMessage(id);
  return about.empty() ? message : Format(message, messages->GetRawMessage(about));
}

class Reader {
 public:
  std::vector<PageBlock> Read(std::string_view html) {
    while (!html.empty() && count_ < kMostBlocks) {
      const size_t open = html.find('<');
      if (!isHidden_) now_.*part_ += Plain(html.substr(0, open));
      if (open == html.npos) break;
      const size_t close = html.find('>', open);
      if (close == html.npos) break;
      Take(html.substr(open + 1, close - open - 1));
      html.remove_prefix(close + 1);
    }
    End(PageBlock::Paragraph);
    return std::move(blocks_);
  }

 private:
  void Take(std::string_view tag) {
    const std::string_view name = tag.substr(0, tag.find(' '));
    if (name == "/data") return;
    if (name == "script" || name == "style" || name == "title") isHidden_ = true;
    else if (name == "/script" || name == "/style" || name == "/title") isHidden_ = false;
    else if (isHidden_) return;
    else if (name == "a") now_.link = Attribute(tag, "href");
    else if (name == "br") now_.*part_ += '\n';
    else if (name == "data") now_.*part_ += MessageOf(Attribute(tag, "value"), Attribute(tag, "about"));
    else if (name == "/tr" || name == "/figure") End(PageBlock::Paragraph);
    else if (HasParts()) TakePart(name, tag);
    else if (now_.kind == PageBlock::Fold && name == "small") part_ = &PageBlock::note;
    else if (now_.kind == PageBlock::Fold && name == "/small") part_ = &PageBlock::text;
    else if (name == "tr") End(PageBlock::Row);
    else if (name == "figure") End(PageBlock::Figure);
    else if (name == "h1") End(PageBlock::Heading);
    else if (name == "h2" || name == "h3") End(PageBlock::SmallHeading);
    else if (name == "li") End(PageBlock::Item);
    else if (name == "details") End(PageBlock::Paragraph), id_ = Attribute(tag, "id");
    else if (name == "summary") End(PageBlock::Fold), now_.id = std::exchange(id_, {});
    else if (name == "/summary") End(PageBlock::Paragraph), isFolded_ = HasFold();
    else if (name == "/details") End(PageBlock::Paragraph), isFolded_ = false;
    else if (name == "form") action_ = Attribute(tag, "action");
    else if (name == "input") {
      End(PageBlock::Input);
      now_.mark = Attribute(tag, "name");
      now_.value = Attribute(tag, "value");
      now_.text = Attribute(tag, "placeholder");
      End(PageBlock::Paragraph);
    } else if (name == "button") {
      End(PageBlock::Submit);
      now_.link = action_;
    } else if (name == "img") {
      End(PageBlock::Picture);
      now_.picture = Attribute(tag, "src");
      End(PageBlock::Paragraph);
    } else if (name != "/a" && name != "b" && name != "/b") End(PageBlock::Paragraph);
  }

  // Rows and figures consist of parts.
  bool HasParts() const { return now_.kind >= PageBlock::Row; }
  void TakePart(std::string_view name, std::string_view tag) {
    part_ = name == "th"      ? &PageBlock::mark
            : name == "small" ? &PageBlock::note
            : name == "b"     ? &PageBlock::value
            : name == "p"     ? &PageBlock::words
                              : &PageBlock::text;
    if (name == "img") now_.picture = Attribute(tag, "src");
    if (name == "th" && now_.kind == PageBlock::Row) now_.kind = PageBlock::Fact;
    if (name != "meter") return;
    now_.kind = PageBlock::Share;
    const double share = std::atof(Attribute(tag, "value").c_str());
    now_.share = share >= 0 ? float(std::min(share, 1.0)) : 0;  // 0 also for a text that is no number
  }

  // Ends the present block; the next one has this kind.
  void End(PageBlock::Kind next) {
    for (std::string PageBlock::*part :
         {&PageBlock::text, &PageBlock::mark, &PageBlock::note, &PageBlock::value, &PageBlock::words}) {
      std::string& text = now_.*part;
      while (!text.empty() && (text.back() == ' ' || text.back() == '\n')) text.pop_back();
    }
    if (!now_.text.empty() || !now_.picture.empty() || !now_.mark.empty()) {
      ++count_;
      (isFolded_ && now_.kind != PageBlock::Fold ? blocks_.back().inside : blocks_).push_back(std::move(now_));
    }
    now_ = {.kind = next};
    part_ = &PageBlock::text;
  }
  bool HasFold() const { return !blocks_.empty() && blocks_.back().kind == PageBlock::Fold; }

  std::vector<PageBlock> blocks_;
  PageBlock now_;
  std::string PageBlock::*part_ = &PageBlock::text;  // where the text goes
  std::string action_;                               // the address of the form
  std::string id_;                                   // of the fold that begins
  size_t count_ = 0;
  bool isHidden_ = false, isFolded_ = false;
};

// "http://host:1/" of "http://host:1/a/b.html".
std::string_view RootOf(std::string_view address) {
  const size_t host = address.find("://");
  return host == address.npos ? "" : address.substr(0, address.find('/', host + 3) + 1);
}
}  // namespace

std::vector<PageBlock> ReadPage(std::string_view html) { return Reader().Read(html); }

std::string AddressOfLink(const std::string& page, const std::string& link) {
  const std::string_view root = RootOf(page);
  if (root.empty() || link.empty() || link.starts_with("//")) return {};
  if (link[0] == '/') return std::string(root) + link.substr(1);
  if (link.find(':') != link.npos) return link.starts_with(root) ? link : "";
  return page.substr(0, page.substr(0, page.find('?')).rfind('/') + 1) + link;
}
}  // namespace Live

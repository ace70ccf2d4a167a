/*
 * Turns a text with marks into a flat list of spans, each with its style, link and perhaps a
 * picture. The text is walked once: each "<" is tried as a whole mark, and a stack of open marks
 * says how the letters gathered so far look. Those letters become a span before the look changes.
 * A mark that can't be read, isn't known or closes out of turn goes into the text as letters.
 * Signs such as "&lt;" are replaced only after the marks have been found, so they can't form a
 * mark themselves.
 */
#include "engine/Markup.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <optional>

#include "common/Number.h"
#include "engine/Pictures.h"
#include "engine/Skin.h"

namespace qel {
namespace {

struct Mark {
  std::string name;
  std::vector<std::pair<std::string, std::string>> attributes;
  // The mark is an end, such as </font>.
  bool closes = false;
  // The mark has no end, such as <br/>.
  bool empty = false;
  // The place in the text behind the mark's ">"
  std::size_t end = 0;

  const std::string* find(std::string_view attribute) const {
    for (const auto& [key, value] : attributes)
      if (key == attribute) return &value;
    return nullptr;
  }
  float number(std::string_view attribute, float fallback) const {
    const std::string* text = find(attribute);
    return text ? static_cast<float>(parseNumber(*text).value_or(static_cast<double>(fallback))) : fallback;
  }
};

bool isSpace(char c) { return c == ' ' || c == '\t' || c == '\n' || c == '\r'; }
bool isWord(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '-'; }

/// The text with signs in place of "&lt;" and the like.
std::string unescape(std::string_view text) {
  constexpr std::pair<std::string_view, std::string_view> kSigns[] = {
      {"&lt;", "<"},   {"&gt;", ">"},  {"&amp;", "&"},      {"&quot;", "\""},
      {"&apos;", "'"}, {"&#39;", "'"}, {"&nbsp;", "\u00A0"}};
  std::string result;
  // What was replaced is not read again: in "&amp;lt;" the first five letters give "&", then "lt;"
  // is copied, so the result is "&lt;".
  for (std::size_t at = 0; at < text.size();) {
    const auto* sign = text[at] == '&'
                           ? std::find_if(std::begin(kSigns), std::end(kSigns),
                                          [&](const auto& known) { return text.substr(at).starts_with(known.first); })
                           : std::end(kSigns);
    if (sign == std::end(kSigns)) {
      result += text[at++];
    } else {
      result += sign->second;
      at += sign->first.size();
    }
  }
  return result;
}

/// The mark that begins at "<", or nothing when it isn't one.
std::optional<Mark> readMark(std::string_view text, std::size_t at) {
  Mark mark;
  ++at;
  const auto blanks = [&] {
    while (at < text.size() && isSpace(text[at])) ++at;
  };
  const auto word = [&] {
    std::string read;
    while (at < text.size() && isWord(text[at]))
      read += static_cast<char>(std::tolower(static_cast<unsigned char>(text[at++])));
    return read;
  };
  if (at < text.size() && text[at] == '/') {
    mark.closes = true;
    ++at;
  }
  mark.name = word();
  // A "<" with no word right behind it, as in "a < b", is no mark.
  if (mark.name.empty()) return {};
  while (true) {
    blanks();
    if (at >= text.size()) return {};
    if (text[at] == '>') break;
    if (text[at] == '/') {
      mark.empty = true;
      ++at;
      continue;
    }
    const std::string key = word();
    blanks();
    if (key.empty() || at >= text.size() || text[at] != '=') return {};
    ++at;
    blanks();
    if (at >= text.size() || (text[at] != '\'' && text[at] != '"')) return {};
    // Only the same kind of quote ends the value, so the other kind and even ">" may stand in it.
    // An escaped quote may too, because signs are replaced after the end is found.
    const std::size_t end = text.find(text[at], at + 1);
    if (end == std::string_view::npos) return {};
    mark.attributes.emplace_back(key, unescape(text.substr(at + 1, end - at - 1)));
    at = end + 1;
  }
  mark.end = at + 1;
  return mark;
}

// Looks for parts of the name in any letter case, title first. Another name gives Text, and just
// an empty one keeps the fallback.
Font faceOf(std::string_view name, Font fallback) {
  std::string lower;
  for (const char c : name) lower += static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  if (lower.find("title") != std::string::npos) return Font::Title;
  if (lower.find("number") != std::string::npos) return Font::Number;
  return lower.empty() ? fallback : Font::Text;
}

/// A mark whose end has not come yet, and how texts inside it look.
struct OpenMark {
  std::string name;
  TextStyle style;
  std::string link;
};

/// The paper under a text. Dark letters stand on lit paper.
Surface surfaceUnder(Color letters) {
  // Compares the sum of the channels with three times 128. #1a0e3a gives 26 + 14 + 58 = 98, which
  // is below 384, so the surface is Lit.
  return letters.r + letters.g + letters.b < 3 * 128 ? Surface::Lit : Surface::Night;
}

/// Changes `inner` to what the mark says. False for an unknown mark.
bool apply(const Mark& mark, OpenMark& inner, Surface surface) {
  TextStyle& style = inner.style;
  if (mark.name == "font") {
    if (const std::string* words = mark.find("style")) {
      // Skin::text replaces the whole style, so the size around the mark is put back unless the
      // words contain a digit. Face, size and color come afterwards and therefore win over the
      // words.
      const float size = style.size;
      style = Skin::text(*words, surface);
      if (std::none_of(words->begin(), words->end(),
                       [](char c) { return std::isdigit(static_cast<unsigned char>(c)); }))
        style.size = size;
    }
    if (const std::string* face = mark.find("face")) style.font = faceOf(*face, style.font);
    style.size = std::clamp(mark.number("size", style.size), 4.0f, 200.0f);
    if (const std::string* color = mark.find("color")) {
      style.color = markupColor(*color, style.color);
      style.gradient = false;
    }
  } else if (mark.name == "b") {
    style.font = Font::Number;
  } else if (mark.name == "i") {
    style.slanted = true;
  } else if (mark.name == "u") {
    style.underlined = true;
  } else if (mark.name == "outline") {
    style.outlineWidth = std::clamp(mark.number("size", mark.number("width", 2)), 0.0f, 20.0f);
    if (const std::string* color = mark.find("color")) style.outline = markupColor(*color, style.outline);
  } else if (mark.name == "shadow") {
    // A missing x or y falls back to 0 and -2, not to the shadow around the mark; a missing color
    // does keep the outer one.
    style.shadowOffset = {mark.number("x", 0), mark.number("y", -2)};
    style.shadowBlur = std::clamp(mark.number("blur", 0), 0.0f, 20.0f);
    if (const std::string* color = mark.find("color")) style.shadow = markupColor(*color, style.shadow);
  } else if (mark.name == "a") {
    if (const std::string* target = mark.find("href")) inner.link = *target;
    style.color = Skin::text("gold", surface).color;
    style.gradient = false;
    style.underlined = true;
  } else {
    return false;
  }
  return true;
}

TextSpan pictureSpan(const Mark& mark, const OpenMark& around) {
  TextSpan span{{}, around.style, around.link, {}};
  const std::string* source = mark.find("src");
  span.picture = Pictures::get(source ? *source : std::string());
  const Size natural = span.picture.size;
  // Without a height the picture is 1.2 times as high as the text size, and without a width it
  // keeps its proportions: at size 20 a picture of 100 by 50 becomes 24 high and 100 * 24 / 50 =
  // 48 wide. A natural height of 0 gives a square instead of a division by zero.
  const float height = std::clamp(mark.number("height", around.style.size * 1.2f), 1.0f, 640.0f);
  const float width = std::clamp(
      mark.number("width", natural.height > 0 ? natural.width * height / natural.height : height), 1.0f, 1136.0f);
  span.picture.size = {width, height};
  return span;
}

}  // namespace

std::vector<TextSpan> readMarkup(std::string_view text, const TextStyle& style) {
  std::vector<TextSpan> spans;
  const Surface surface = surfaceUnder(style.color);
  // The first entry stands for the whole text and is never popped, so open.back() always exists.
  std::vector<OpenMark> open{{{}, style, {}}};
  std::string pending;
  const auto finish = [&] {
    if (!pending.empty()) spans.push_back({unescape(pending), open.back().style, open.back().link, {}});
    pending.clear();
  };
  for (std::size_t at = 0; at < text.size();) {
    const std::optional<Mark> mark = text[at] == '<' ? readMark(text, at) : std::nullopt;
    if (!mark) {
      pending += text[at++];
      continue;
    }
    OpenMark inner = open.back();
    // Tested before the ends, so <br>, <br/> and </br> all break the line, without starting a new
    // span.
    if (mark->name == "br") {
      pending += '\n';
    } else if (mark->name == "img") {
      finish();
      spans.push_back(pictureSpan(*mark, open.back()));
    } else if (mark->closes && open.size() > 1 && open.back().name == mark->name) {
      // Only the innermost mark can be closed. In "<b><i>x</b>" the end doesn't match "i", so it
      // stays as text and both marks stay open.
      finish();
      open.pop_back();
    } else if (!mark->closes && apply(*mark, inner, surface)) {
      finish();
      inner.name = mark->name;
      if (!mark->empty) open.push_back(std::move(inner));
    } else {
      pending += text[at++];
      continue;
    }
    at = mark->end;
  }
  finish();
  // An empty text or "<b></b>" still gives one span, with the base style.
  if (spans.empty()) spans.push_back({{}, style, {}, {}});
  return spans;
}

Color markupColor(std::string_view text, Color fallback) {
  if (text.starts_with('#')) text.remove_prefix(1);
  std::uint32_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, 16);
  // All digits must be used up, and then the length decides: "#fff" can be read as a number but
  // has three digits, so it gives the fallback.
  if (error != std::errc() || end != text.data() + text.size()) return fallback;
  if (text.size() == 6) return Color::hex(number);
  if (text.size() == 8) return Color::hex(number >> 8, static_cast<float>(number & 255));
  return fallback;
}

}  // namespace qel

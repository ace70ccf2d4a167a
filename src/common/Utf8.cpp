/*
 * Decodes UTF-8 character by character and builds cleaned, case-changed and comparable texts from
 * it. nextCharacter() is the shared reader: it moves a byte position forward by at least one, so
 * the loops over a text always end. append() is its counterpart for writing, while
 * inSmallLetters() and cleanText() copy unchanged characters as bytes. Constant tables decide what
 * counts as blank, unseen, accented or similar, and lookalikeKey() joins most of these steps.
 */
#include "common/Utf8.h"

#include <wctype.h>

#include <algorithm>
#include <clocale>
#include <iterator>

namespace qel {

namespace {

struct Range {
  char32_t first, last;
};

// The characters for looksBlank().
constexpr Range kBlanks[] = {{0x09, 0x0D},     {0x20, 0x20},     {0x85, 0x85},     {0xA0, 0xA0},     {0x1680, 0x1680},
                             {0x2000, 0x200A}, {0x2028, 0x2029}, {0x202F, 0x202F}, {0x205F, 0x205F}, {0x2800, 0x2800},
                             {0x3000, 0x3000}, {0x3164, 0x3164}, {0xFFA0, 0xFFA0}};
// The characters for isUnseen(). With them two names could look the same, or a text could be displayed backwards.
constexpr Range kUnseen[] = {
    {0x00, 0x1F},     {0x7F, 0x9F},     {0xAD, 0xAD},     {0x034F, 0x034F},   {0x061C, 0x061C},   {0x115F, 0x1160},
    {0x17B4, 0x17B5}, {0x180B, 0x180E}, {0x200B, 0x200F}, {0x202A, 0x202E},   {0x2060, 0x206F},   {0xFE00, 0xFE0F},
    {0xFEFF, 0xFEFF}, {0xFFF0, 0xFFFF}, {0xE000, 0xF8FF}, {0x1D173, 0x1D17A}, {0xE0000, 0x10FFFF}};

/// Small letters of other alphabets that look like a Latin letter, or whose capitals do. kLatin has that Latin letter
/// at the same place.
constexpr std::u32string_view kLookalikes = U"авеёкмнорстухіїјѕһԁԛԝαβεζηικμνορτυχѐӑӓӗӧӱάίόϊıȷɑɡӏǀ|ⅰⅴⅹⅼⅽⅾⅿ",
                              kLatin = U"abeekmhopctyxiijshdqwabezhikmnoptyxèăäĕöÿáíóïijaglllivxlcdm";
// asLatin() uses a place in one table as index into the other, so a shorter kLatin would be read
// past its end.
static_assert(kLookalikes.size() == kLatin.size());

/// Letters with accents. Some keyboards write them as one character, others as a plain letter and an accent.
constexpr struct {
  // A plain letter may itself have an accent, so accents can stack: e with U+0302 gives ê, and ê
  // with U+0301 gives ế.
  char32_t accent;
  std::u32string_view plain, accented;
} kAccents[] = {
    {0x0300, U"aeiouünеиēōwâăêôơưy", U"àèìòùǜǹѐѝḕṑẁầằềồờừỳ"},
    {0x0301, U"aeiouyclnrszügåæøϊαεηιϋουωгкçēïkmõōpũwâăêôơư", U"áéíóúýćĺńŕśźǘǵǻǽǿΐάέήίΰόύώѓќḉḗḯḱḿṍṓṕṹẃấắếốớứ"},
    {0x0302, U"aeioucghjswyzạẹọ", U"âêîôûĉĝĥĵŝŵŷẑậệộ"},
    {0x0303, U"anoiuvâăeêôơưy", U"ãñõĩũṽẫẵẽễỗỡữỹ"},
    {0x0304, U"aeiouüäȧæǫöõȯyиуgḷṛ", U"āēīōūǖǟǡǣǭȫȭȱȳӣӯḡḹṝ"},
    {0x0306, U"aegiouиужаеȩạ", U"ăĕğĭŏŭйўӂӑӗḝặ"},
    {0x0307, U"cegzaobdfhmnprsśšṣtwxyſ", U"ċėġżȧȯḃḋḟḣṁṅṗṙṡṥṧṩṫẇẋẏẛ"},
    {0x0308, U"aeiouyιυеіаәжзиоөэучыhõūwxt", U"äëïöüÿϊϋёїӓӛӝӟӥӧӫӭӱӵӹḧṏṻẅẍẗ"},
    {0x0309, U"aâăeêioôơuưy", U"ảẩẳẻểỉỏổởủửỷ"},
    {0x030A, U"auwy", U"åůẘẙ"},
    {0x030B, U"ouу", U"őűӳ"},
    {0x030C, U"cdelnrstzaiouügkʒjh", U"čďěľňřšťžǎǐǒǔǚǧǩǯǰȟ"},
    {0x030F, U"aeioru", U"ȁȅȉȍȑȕ"},
    {0x0311, U"aeioru", U"ȃȇȋȏȓȗ"},
    {0x031B, U"ouòùóúõũọụỏủ", U"ơườừớứỡữợựởử"},
    {0x0323, U"bdhklmnrstvwzaeioơuưyâêôăṡ", U"ḅḍḥḳḷṃṇṛṣṭṿẉẓạẹịọợụựỵậệộặṩ"},
    {0x0324, U"u", U"ṳ"},
    {0x0325, U"a", U"ḁ"},
    {0x0326, U"st", U"șț"},
    {0x0327, U"cgklnrstedhćĕ", U"çģķļņŗşţȩḑḩḉḝ"},
    {0x0328, U"aeiuoō", U"ąęįųǫǭ"},
    {0x032D, U"delntu", U"ḓḙḽṋṱṷ"},
    {0x032E, U"h", U"ḫ"},
    {0x0330, U"eiu", U"ḛḭṵ"},
    {0x0331, U"bdklnrtzh", U"ḇḏḵḻṉṟṯẕẖ"},
    {0x0653, U"ا", U"آ"},
    {0x0654, U"اوي", U"أؤئ"},
    {0x0655, U"ا", U"إ"},
    {0x3099, U"かきくけこさしすせそたちつてとはひふへほカキクケコサシスセソタチツテトハヒフヘホウう",
     U"がぎぐげござじずぜぞだぢづでどばびぶべぼガギグゲゴザジズゼゾダヂヅデドバビブベボヴゔ"},
    {0x309A, U"はひふへほハヒフヘホ", U"ぱぴぷぺぽパピプペポ"},
};
static_assert(std::ranges::all_of(kAccents, [](const auto& row) { return row.plain.size() == row.accented.size(); }));

char32_t asLatin(char32_t letter) {
  const std::size_t place = kLookalikes.find(letter);
  return place == kLookalikes.npos ? letter : kLatin[place];
}

/// The letter with the accent as one character; 0 if there is none.
char32_t withAccent(char32_t letter, char32_t accent) {
  for (const auto& row : kAccents) {
    if (row.accent != accent) continue;
    if (const std::size_t place = row.plain.find(letter); place != row.plain.npos) return row.accented[place];
  }
  return 0;
}

/// Changes a letter with towlower_l or towupper_l. Uses the system's table for "C.UTF-8", because it doesn't depend on
/// the language that the player has set.
char32_t convertCase(char32_t letter, wint_t (*change)(wint_t, locale_t)) {
  // Made once, on first use, and kept for good. If the system can't provide it, letters stay
  // unchanged here, but smallLetter() still converts A to Z by itself.
  static const locale_t everybody = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  return everybody ? static_cast<char32_t>(change(static_cast<wint_t>(letter), everybody)) : letter;
}

char32_t smallLetter(char32_t letter) {
  if (letter < 0x80) return letter >= 'A' && letter <= 'Z' ? letter - 'A' + 'a' : letter;
  return convertCase(letter, towlower_l);
}

// The first byte shows the length, and each byte after it carries six bits. U+00E9 becomes 0xC0 |
// 3 = 0xC3, then the shared last line adds 0x80 | 0x29 = 0xA9.
void append(std::string& text, char32_t character) {
  const auto put = [&](char32_t byte) { text += static_cast<char>(byte); };
  if (character < 0x80) return put(character);
  if (character < 0x800) {
    put(0xC0 | character >> 6);
  } else if (character < 0x10000) {
    put(0xE0 | character >> 12);
    put(0x80 | (character >> 6 & 0x3F));
  } else {
    put(0xF0 | character >> 18);
    put(0x80 | (character >> 12 & 0x3F));
    put(0x80 | (character >> 6 & 0x3F));
  }
  put(0x80 | (character & 0x3F));
}

template <std::size_t N>
bool in(const Range (&ranges)[N], char32_t letter) {
  return std::any_of(std::begin(ranges), std::end(ranges),
                     [letter](const Range& range) { return letter >= range.first && letter <= range.last; });
}

}  // namespace

// `at` must be below text.size(), as the first byte is read unchecked. After a broken sequence
// `at` is only one byte further, so the next call tries the following byte as a new beginning.
char32_t nextCharacter(std::string_view text, std::size_t& at) {
  constexpr char32_t kBroken = 0xFFFD;
  const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
  const unsigned char first = byte(at++);
  if (first < 0x80) return first;
  const int more = first >= 0xF0 && first < 0xF5 ? 3 : first >= 0xE0 ? 2 : 1;
  // 0x80 to 0xBF can't begin a character, 0xC0 and 0xC1 would only begin overlong forms, and from
  // 0xF5 on the value would exceed U+10FFFF.
  if (first < 0xC2 || first >= 0xF5 || at + static_cast<std::size_t>(more) > text.size()) return kBroken;
  // Keeps five, four or three bits of the first byte when one, two or three more bytes follow.
  char32_t character = first & (0x3Fu >> more);
  for (int i = 0; i < more; ++i) {
    if ((byte(at + static_cast<std::size_t>(i)) & 0xC0) != 0x80) return kBroken;
    character = character << 6 | (byte(at + static_cast<std::size_t>(i)) & 0x3Fu);
  }
  // The smallest value that needs this many further bytes. 0xE0 0x80 0xAF would give 0x2F, which
  // is below 0x800, so it is refused.
  constexpr char32_t kLeast[] = {0, 0x80, 0x800, 0x10000};
  if (character < kLeast[more] || character > 0x10FFFF || (character >= 0xD800 && character < 0xE000)) return kBroken;
  at += static_cast<std::size_t>(more);
  return character;
}

char32_t toHalfWidth(char32_t letter) {
  constexpr char32_t kFirst = 0xFF01, kLast = 0xFF5E;
  return letter >= kFirst && letter <= kLast ? letter - kFirst + '!' : letter;
}

std::size_t utf8Length(std::string_view text) {
  std::size_t count = 0;
  for (std::size_t at = 0; at < text.size(); ++count) nextCharacter(text, at);
  return count;
}

// The result points into `text` and must not outlive it. For "Élodie" from 1 with count 2, begin
// is 2 because É has two bytes, and the part is "lo".
std::string_view utf8Part(std::string_view text, std::size_t from, std::size_t count) {
  std::size_t begin = 0;
  for (; from > 0 && begin < text.size(); --from) nextCharacter(text, begin);
  std::size_t end = begin;
  for (; count > 0 && end < text.size(); --count) nextCharacter(text, end);
  return text.substr(begin, end - begin);
}

std::string inSmallLetters(std::string_view text) {
  std::string small;
  small.reserve(text.size());
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t from = at;
    const char32_t letter = nextCharacter(text, at), other = smallLetter(letter);
    if (other != letter) append(small, other);
    // small.size() equals `from` when a round starts and must equal `at` when it ends. If a
    // three-byte letter at 4 has a one-byte small form, small has 5 bytes instead of 7, so it is
    // cut back to 4 and the original bytes are copied.
    if (other == letter || small.size() != at) {
      small.resize(from);
      small += text.substr(from, at - from);
    }
  }
  return small;
}

std::string inCapitals(std::string_view text) {
  std::string capitals;
  // The length may change here, and a broken byte comes out as U+FFFD, which takes three bytes.
  for (std::size_t at = 0; at < text.size();) append(capitals, convertCase(nextCharacter(text, at), towupper_l));
  return capitals;
}

// Small letters come first, since the lookalike table is built on them. "A1Iy" and "ally" both
// give "ally".
std::string lookalikeKey(std::string_view name) {
  const std::string small = inSmallLetters(name);
  std::string looks;
  for (std::size_t at = 0; at < small.size();) {
    char32_t letter = toHalfWidth(nextCharacter(small, at));
    // Joins the accents that follow. `at` moves on only behind characters that were joined or are
    // unseen; after a break the current one stays unread and begins the next round.
    for (std::size_t next = at; next < small.size(); at = next) {
      const char32_t accent = nextCharacter(small, next);
      if (isUnseen(accent)) continue;
      char32_t whole = withAccent(letter, accent);
      // Some accents exist only with Latin letters as one character, so a Cyrillic one becomes Latin first.
      if (whole == 0) whole = withAccent(asLatin(letter), accent);
      if (whole == 0) break;
      letter = whole;
    }
    letter = asLatin(letter);
    // A capital I looks like a small l.
    if (letter == 'i' || letter == '1') letter = 'l';
    if (letter == '0') letter = 'o';
    if (!isUnseen(letter)) append(looks, letter);
  }
  return looks;
}

bool looksBlank(char32_t character) { return in(kBlanks, character); }
bool isUnseen(char32_t character) { return in(kUnseen, character); }

std::string cleanText(std::string_view text) {
  std::string clean;
  bool gap = false;
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t from = at;
    const char32_t character = nextCharacter(text, at);
    // Tested before isUnseen(), because tabs and line breaks are in both tables and have to count
    // as a gap.
    if (looksBlank(character)) {
      gap = true;
    } else if (!isUnseen(character)) {
      // The blank waits for a visible character after earlier text, so none begins or ends the
      // result: "  a   b " gives "a b".
      if (gap && !clean.empty()) clean += ' ';
      gap = false;
      clean += text.substr(from, at - from);
    }
  }
  return clean;
}

}  // namespace qel

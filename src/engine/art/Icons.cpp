#include "engine/art/Icons.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

#include "config/ConfigReader.h"
#include "engine/Canvas.h"
#include "engine/art/Art.h"

namespace qel::art {

namespace {

// Drawings fill a box of 64; some reach a little beyond it, and papers throw a shadow.
constexpr float kBox = 68;

const Value& icons() { return data("icons"); }

struct Item {
  std::string id;
  std::string type;
  int quality = 1;
  std::string sign;  // a drawing that says more than the family's
};

/// Items by their id and by the name of their picture.
const Item* findItem(std::string_view name) {
  static const auto& items = *[] {
    auto* const all = new std::map<std::string, Item, std::less<>>;  // the worker may still read at the program's end
    auto& found = *all;
    ConfigReader config;
    for (const std::string& id : config.getKeysOfTable("Item")) {
      const Value& record = config.getRecordById("Item", id);
      const Item item{id, record["SubType"].text(), static_cast<int>(record["Quality"].integer(1)),
                      record["Sign"].text()};
      found.emplace(id, item);
      found.emplace(stem(record["Icon"].view()), item);
    }
    return all;
  }();
  if (const auto found = items.find(name); found != items.end()) return &found->second;
  // "H002_E1_al" is the same thing awakened, and large.
  const std::size_t cut = name.rfind('_');
  const bool variant = cut != name.npos && name.find_first_not_of("al", cut + 1) == name.npos;
  return variant ? findItem(name.substr(0, cut)) : nullptr;
}

/// What the picture of a skill shows: a drawing for what it does. Empty for names that are no skill's.
std::string_view signOfSkill(std::string_view name) {
  static const auto& signs = *[] {
    auto* const all = new std::map<std::string, std::string, std::less<>>;
    ConfigReader config;
    for (const std::string& id : config.getKeysOfTable("Skill"))
      all->emplace(id, config.getRecordById("Skill", id)["Sign"].text());
    return all;
  }();
  const auto found = name.starts_with("SK_") ? signs.find(name) : signs.end();
  return found == signs.end() ? std::string_view() : found->second;
}

struct Inks {
  QualityColors quality;
  Color hue;
  Color sign;
  Color hole;

  Color operator()(std::string_view name) const {
    if (name == "q") return quality.light;
    if (name == "q-") return quality.dark;
    if (name == "h") return hue;
    if (name == "sign") return sign;
    if (name == "hole") return hole;
    return color(name, icons()["colours"]);
  }
};

Transform placed(float x, float y, float size, float turn) {
  const float angle = turn / 180 * std::numbers::pi_v<float>;
  const float c = size * std::cos(angle), s = size * std::sin(angle);
  return {c, s, -s, c, x, y};
}

void draw(Canvas& canvas, const Value& parts, const Transform& place, const PaperLook& look, const Inks& inks,
          int depth = 0) {
  for (const Value& part : parts.items()) {
    if (const Value* other = part.find("use")) {
      const Value& at = part["at"];
      const Transform inner = placed(number(at, 0), number(at, 1), number(at, 2, 1), number(at, 3));
      if (depth < 8) draw(canvas, icons()["icons"][other->view()], place * inner, look, inks, depth + 1);
      continue;
    }
    canvas.setTransform(place);
    const Color ink = inks(part["c"].view());
    if (part.has("f")) {
      canvas.fill(Outline::read(part), ink);
    } else {
      canvas.paper(Outline::read(part), ink, look);
    }
  }
}

PaperLook lookFor(float size) {
  PaperLook look;
  look.shadowDrop = std::max(0.6f, look.shadowDrop * size);
  look.edgeRise = std::max(0.6f, look.edgeRise * size);
  look.dark = 0.14f;
  look.darkTo = Color::hex(0x3A1650);
  return look;
}

}  // namespace

bool hasIcon(std::string_view name) {
  name = stem(name);
  if (icons()["icons"].contains(name) || !signOfSkill(name).empty()) return true;
  const Item* item = findItem(name);
  return item && (icons()["icons"].contains(item->id) || icons()["types"].contains(item->type));
}

bool hasSign(std::string_view name) { return icons()["signs"].contains(name); }

QualityColors quality(int level) {
  const Value& pair = icons()["quality"].at(static_cast<std::size_t>(std::clamp(level, 1, 6) - 1));
  return {color(pair.at(0).view()), color(pair.at(1).view())};
}

Bitmap paintIcon(std::string_view name, float height, float scale) {
  name = stem(name);
  const float size = height / kBox;
  const PaperLook look = lookFor(size);
  const Transform place = placed(height / 2, height / 2, size, 0);
  Canvas canvas({0, 0, height, height}, scale);

  const Item* item = findItem(name);
  if (item && !icons()["icons"].contains(name)) name = item->sign.empty() ? item->id : item->sign;
  if (const std::string_view sign = signOfSkill(name); !sign.empty()) name = sign;
  if (const Value* parts = icons()["icons"].find(name)) {
    draw(canvas, *parts, place, look, {});
    return canvas.take();
  }

  const std::uint32_t choice = hash(name);
  const Value& hues = icons()["hues"];
  const Value& marks = icons()["marks"];
  const Value& kind = icons()["types"][item ? item->type : ""];
  const Value& family = icons()["families"][kind.isText() ? kind.view() : "coin"];
  Inks inks;
  inks.quality = quality(item ? item->quality : 1 + static_cast<int>(choice >> 16) % 5);
  if (!hues.empty()) inks.hue = color(hues.at((choice >> 8) % hues.size()).view());
  draw(canvas, family["parts"], place, look, inks);
  const Value& at = family["mark"];
  if (!marks.empty()) {
    const Transform inner = placed(number(at, 0), number(at, 1), number(at, 2, 0.4f), 0);
    draw(canvas, marks.at(choice % marks.size()), place * inner, look, inks);
  }
  return canvas.take();
}

Bitmap paintSign(std::string_view name, float height, float scale, Color sign, Color hole) {
  Canvas canvas({0, 0, height, height}, scale);
  Inks inks;
  inks.sign = sign;
  inks.hole = hole;
  const float size = height / kBox;
  draw(canvas, icons()["signs"][name], placed(height / 2, height / 2, size, 0), lookFor(size), inks);
  return canvas.take();
}

}  // namespace qel::art

#include "engine/art/Icons.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <map>
#include <numbers>

#include "config/ConfigReader.h"
#include "engine/art/Art.h"
#include "engine/art/Portrait.h"

namespace qel::art {

namespace {

// Drawings fill a box of 64; some reach a little beyond it, and papers throw a shadow.
constexpr float kBox = 68;

const Value& icons() { return data("icons"); }

struct Item {
  std::string id;
  std::string type;
  int quality = 1;
  // The name of a drawing that says more than the one of the item's family; empty for none
  std::string sign;
  // For equipment, the hero to whom it belongs, and which of his four pieces it is. For the fragments of a hero, the
  // hero.
  std::string hero;
  int piece = 0;
  // For fragments of an item, the item that they become
  std::string whole;
};

/// The number that a name ends with; 1 without any.
int numberIn(std::string_view name) {
  const std::size_t from = name.find_last_not_of("0123456789") + 1;
  return from < name.size() ? std::atoi(std::string(name.substr(from)).c_str()) : 1;
}

/// Finds an item by its id or by the name of its picture. Null when there is none.
const Item* findItem(std::string_view name) {
  static const auto& items = *[] {
    // Never freed: the worker may still read at the program's end.
    auto* const all = new std::map<std::string, Item, std::less<>>;
    auto& found = *all;
    ConfigReader config;
    for (const std::string& id : config.getKeysOfTable("Item")) {
      const auto record = config.row<"Item">(id);
      const Value& target = record["TargetId"];
      Item item{id, record["SubType"].text(), record["Quality"].asInt(1), record["Sign"].text()};
      if (item.type == "EQUIP") item.hero = target["hero"].text(), item.piece = numberIn(id);
      if (item.type == "HERO_F") item.hero = target["hero"].text();
      if (item.type == "EQUIP_PIECE") item.whole = target["item"].text();
      found.emplace(id, item);
      found.emplace(stem(record["Icon"].view()), item);
    }
    return all;
  }();
  if (const auto found = items.find(name); found != items.end()) return &found->second;
  // "H002_E1_al" is the same item, awakened ("a") and large ("l").
  const std::size_t cut = name.rfind('_');
  const bool variant = cut != name.npos && name.find_first_not_of("al", cut + 1) == name.npos;
  return variant ? findItem(name.substr(0, cut)) : nullptr;
}

/// The hero to whom a skill belongs: "SK_H002_A4" is a skill of H002. Empty for skills of nobody.
std::string heroIn(std::string_view skill) {
  for (std::size_t at = skill.find("_H"); at != skill.npos; at = skill.find("_H", at + 1))
    if (data("figure")["heroes"].contains(skill.substr(at + 1, 4))) return std::string(skill.substr(at + 1, 4));
  return {};
}

/// The name of the drawing for a skill: its own, or that of its kind. A unique skill keeps its drawing on all levels
/// and in its debut. The skill of a club boss shows the drawing of the hero's skill after which it was made.
std::string drawingOfSkill(const std::string& id, ConfigReader& config) {
  constexpr std::string_view kClubBoss = "ClubBoss_";
  if (id.starts_with(kClubBoss)) return drawingOfSkill("SK_" + id.substr(kClubBoss.size()), config);
  const Value& drawn = icons()["icons"];
  if (drawn.contains(id)) return id;
  const std::string hero = heroIn(id), own = "SK_" + hero + "_", uniqueSkill = own + "A4";
  if ((id.starts_with(uniqueSkill) || id.starts_with(own + "Debut")) && drawn.contains(uniqueSkill)) return uniqueSkill;
  for (const auto& [part, picture] : icons()["skills"].members()) {
    if (id.find(part) == id.npos) continue;
    if (picture.view() != "skill_soul") return picture.text();
    // The drawing of a soul skill has the colours of its hero's sect.
    const int sect =
        hero.empty() ? (numberIn(id) - 1) % 8 + 1 : numberIn(config.row<"HeroBase">(hero)["SectType"].view());
    return "skill_soul" + std::to_string(sect);
  }
  return {};
}

/// The drawing behind a name: its own, or the one that a skill or a state shares with others. Empty when there is none.
std::string_view drawingNamed(std::string_view name) {
  static const auto& skills = *[] {
    auto* const all = new std::map<std::string, std::string, std::less<>>;
    ConfigReader config;
    for (const std::string& id : config.getKeysOfTable("Skill")) {
      const std::string drawing = drawingOfSkill(id, config);
      all->insert_or_assign(id, drawing);
      all->emplace(stem(config.row<"Skill">(id)["Icon"].view()), drawing);
    }
    return all;
  }();
  constexpr std::string_view kState = "Buff_";
  if (icons()["icons"].contains(name)) return name;
  if (name.starts_with(kState)) return icons()["states"][name.substr(kState.size())].view();
  const auto found = skills.find(name);
  return found == skills.end() ? std::string_view() : found->second;
}

/// The colours behind the names that a drawing uses: some depend on the item, all others are the same everywhere.
struct Inks {
  std::pair<Color, Color> quality;
  Color hue;
  Color sign;
  Color hole;

  Color operator()(std::string_view name) const {
    if (name == "q") return quality.first;
    if (name == "q-") return quality.second;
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
    if (const Value* scenery = part.find("cutout")) {
      const Value &at = part["at"], &cutout = data("cutouts")[scenery->view()];
      const Transform middle{1, 0, 0, 1, -number(cutout["size"], 0) / 2, -number(cutout["size"], 1) / 2};
      const Transform inner = placed(number(at, 0), number(at, 1), number(at, 2, 1), number(at, 3));
      draw(canvas, cutout["parts"], place * inner * middle, look, inks, depth + 1);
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

}  // namespace

PaperLook iconPaper(float size) {
  // With a thicker edge, large icons would look like cardboard boxes.
  size = std::min(size, 1.5f);
  PaperLook look;
  look.shadowDrop = std::max(0.6f, look.shadowDrop * size);
  look.edgeRise = std::max(0.6f, look.edgeRise * size);
  look.dark = 0.14f;
  look.darkTo = Color::hex(0x3A1650);
  return look;
}

bool hasIcon(std::string_view name) {
  name = stem(name);
  // Always looks the item up, because that reads tables, which the worker may not do when it paints later.
  const Item* item = findItem(name);
  if (!drawingNamed(name).empty()) return true;
  return item && (icons()["icons"].contains(item->id) || icons()["types"].contains(item->type));
}

bool hasSign(std::string_view name) { return icons()["signs"].contains(name); }

std::pair<Color, Color> quality(int level) {
  const Value& pair = icons()["quality"].at(static_cast<std::size_t>(std::clamp(level, 1, 6) - 1));
  return {color(pair.at(0).view()), color(pair.at(1).view())};
}

Bitmap paintIcon(std::string_view name, float height, float scale) {
  name = stem(name);
  const float size = height / kBox;
  const PaperLook look = iconPaper(size);
  const Transform place = placed(height / 2, height / 2, size, 0);
  Canvas canvas({0, 0, height, height}, scale);

  const Item* item = findItem(name);
  // Awakened equipment glows. Its picture's name ends with "_a" or, when large, with "_al".
  if (item && item->type == "EQUIP" && (name.ends_with("_a") || name.ends_with("_al")))
    canvas.glow({height / 2, height / 2}, height / 2, height / 2, Color::hex(0xFFB55A, 230));
  if (item && item->sign.empty() && item->piece > 0) {
    canvas.picture(paintEquip(item->hero, item->piece, height, scale), {0, 0});
    return canvas.take();
  }
  if (item && !icons()["icons"].contains(name)) name = item->sign.empty() ? item->id : item->sign;
  if (const Value* parts = icons()["icons"].find(drawingNamed(name))) {
    draw(canvas, *parts, place, look, {});
    return canvas.take();
  }

  const std::uint32_t choice = hash(name);
  std::uint32_t mark = choice, hue = choice >> 8;
  const Value& kind = icons()["types"][item ? item->type : ""];
  std::string_view drawn = kind.isText() ? kind.view() : "coin";
  if (int number = numberIn(name); item && number > 9) {
    // Materials for equipment have numbers such as 312: the second of three things for step 31. All things for one step
    // bear the same mark.
    if (kind.isList()) {
      drawn = kind.at(static_cast<std::size_t>(number % 10 - 1)).view();
      number /= 10;
    }
    // The quality changes the mark, too, because some eyes take violet for blue and red for green.
    mark = hue = static_cast<std::uint32_t>(number + 9 * item->quality);
  }
  const Value& hues = icons()["hues"];
  const Value& marks = icons()["marks"];
  const Value& family = icons()["families"][drawn];
  Inks inks;
  inks.quality = quality(item ? item->quality : 1 + static_cast<int>(choice >> 16) % 5);
  if (!hues.empty()) inks.hue = color(hues.at(hue % hues.size()).view());
  draw(canvas, family["parts"], place, look, inks);
  if (item && !item->whole.empty()) {
    const float side = height * 0.6f;
    canvas.picture(paintIcon(item->whole, side, scale), {(height - side) / 2, (height - side) / 2});
    return canvas.take();
  }
  if (item && !item->hero.empty()) {
    const float side = height * 0.66f;
    canvas.picture(paintHead(item->hero, side, scale), {(height - side) / 2, (height - side) / 2});
    return canvas.take();
  }
  const Value& at = family["mark"];
  if (!marks.empty()) {
    const Transform inner = placed(number(at, 0), number(at, 1), number(at, 2, 0.4f), 0);
    draw(canvas, marks.at(mark % marks.size()), place * inner, look, inks);
  }
  return canvas.take();
}

Bitmap paintSign(std::string_view name, float height, float scale, Color sign, Color hole) {
  Canvas canvas({0, 0, height, height}, scale);
  Inks inks;
  inks.sign = sign;
  inks.hole = hole;
  const float size = height / kBox;
  draw(canvas, icons()["signs"][name], placed(height / 2, height / 2, size, 0), iconPaper(size), inks);
  return canvas.take();
}

}  // namespace qel::art

/*
 * Turns an id into a jointed paper figure and paints it. The builder first settles which entries
 * and colours of the art data the id gets, then hangs the pieces on joints, groups them into
 * layers sorted by depth, and lastly prepares the movements. To paint, place() turns a pose into
 * one transform per joint, placeOf() derives a layer's transform from that, and the shadow, halo
 * and outline are drawn before the layers themselves. Finished puppets are kept in a shared map
 * behind a mutex, and many of their names are views into the art data, which therefore has to
 * outlive them.
 */
#include "engine/art/Puppet.h"

#include <algorithm>
#include <cmath>
#include <mutex>
#include <numbers>
#include <stdexcept>

#include "common/File.h"
#include "engine/Action.h"
#include "engine/art/Art.h"

namespace qel::art {

namespace {

using Piece = Puppet::Piece;
using Pieces = Puppet::Pieces;
using Layer = Puppet::Layer;

const Value& figure() { return data("figure"); }

constexpr Color kOutline = Color::hex(0x1B0D3A);
constexpr Color kShadow = Color::hex(0x0B0522, 0.34f * 255);
constexpr Vec2 kShadowShift{3, 4};
constexpr float kPinRadius = 2.5f;

Transform turned(Vec2 at, float degrees) {
  const float angle = degrees / 180 * std::numbers::pi_v<float>;
  const float c = std::cos(angle), s = std::sin(angle);
  return {c, s, -s, c, at.x, at.y};
}

Transform scaled(float x, float y) { return {x, 0, 0, y, 0, 0}; }

// The square root lets the outline grow more slowly than the figure: at scale 4 it is 2.2 wide,
// not 4.4.
float outlineWidth(float scale) { return 1.1f * std::sqrt(scale); }

float (*easeOf(std::string_view name))(float) {
  if (name == "sine") return Ease::sine;
  if (name == "outQuad") return Ease::outQuad;
  if (name == "inQuad") return Ease::inQuad;
  if (name == "outBack") return Ease::outBack;
  if (name == "inCubic") return Ease::inCubic;
  if (name == "outBounce") return Ease::outBounce;
  return Ease::linear;
}

/// True for the last letter of a colour name that means a shade: "skin-" is "skin" in a shade.
bool isShade(char last) { return last == '-' || last == '+' || last == '~'; }

// A pair with fewer than two entries gives the fallback. Joint sizes rely on this: they pass 1, 1,
// so that a joint without a size isn't squeezed to nothing.
Vec2 pointOf(const Value& pair, Vec2 fallback = {}) {
  return pair.size() < 2 ? fallback : Vec2{number(pair, 0), number(pair, 1)};
}

}  // namespace

/// Builds a puppet: chooses its entries in the art data, mixes its colours and attaches its papers to the joints.
struct Puppet::Builder {
  Puppet& puppet;
  // The chosen entry of each table: "head" -> "short+cap"
  std::map<std::string, std::string_view> entries;
  std::map<std::string, Color, std::less<>> colors;
  const Value* roles = nullptr;

  explicit Builder(Puppet& made) : puppet(made) {}

  // The defaults come first because take() and invent() overwrite only the entries they have
  // something for. An id with an entry of its own wins over the rule for dark counterparts, and
  // invent() is the last resort.
  void choose(std::string_view id) {
    entries = {{"face", "round"}, {"eyes", "bright"}, {"mouth", "smile"}, {"build", "medium"}, {"outfit", "tunic"}};
    const Value& heroes = figure()["heroes"];
    if (const Value* hero = heroes.find(id)) return take(*hero);
    // H2nn is the dark counterpart of H0nn.
    if (id.size() == 4 && id.substr(0, 2) == "H2") {
      if (const Value* hero = heroes.find("H0" + std::string(id.substr(2)))) {
        take(*hero);
        // Copied before the loop, which darkens the trim as well; glow and gold then get the
        // bright original. The hair keeps its colour. Eyes and mouth are set after take(), since
        // the hero's own would replace them otherwise.
        const Color trim = colors["trim"];
        for (auto& [name, ink] : colors) {
          if (name != "hair") ink = ink.mixed(name == "skin" ? Color::hex(0xC8B4F0) : Color::hex(0x2E1E52), 0.6f);
        }
        colors["glow"] = colors["gold"] = trim;
        entries["eyes"] = "glow";
        entries["mouth"] = "grin";
        return;
      }
    }
    invent(id);
  }

  // Each text member becomes a chosen entry under its own key. The tints come last, so they win
  // over both the shared colours and the hero's list. The roles have to be set before ink() is
  // first used, because colorName() looks there before it takes the common role of a part.
  void take(const Value& hero) {
    for (const auto& [key, value] : hero.members()) {
      if (value.isText()) entries[std::string(key)] = value.view();
    }
    roles = hero.find("roles");
    puppet._height = static_cast<float>(hero["h"].number());
    puppet._stance = hero["stance"];
    readColors(hero);
    for (const auto& [name, tint] : hero["tint"].members()) colors[std::string(name)] = color(tint.view());
  }

  /// Sets the colours of the parts: those that all heroes share, then the hero's own.
  void readColors(const Value& hero) {
    constexpr const char* kRoles[] = {"skin", "hair", "main", "second", "trim", "metal", "dark"};
    // The shared colours go in first, so a hero's own colour of the same name replaces them. The
    // hero's list has no names: its order must match kRoles, with the skin at 0 and the dark
    // colour at 6.
    for (const auto& [name, ink] : figure()["fixed"].members()) colors[std::string(name)] = color(ink.view());
    for (std::size_t i = 0; i < std::size(kRoles); ++i) colors[kRoles[i]] = color(hero["colours"].at(i).view());
  }

  /// Gives an unknown id the parts that its name chooses, so nobody is ever missing.
  void invent(std::string_view id) {
    constexpr const char* kParts[] = {"guard", "striker", "trickster"};
    const Value& seed = figure()["seed"];
    // The slot is hashed together with the id, so an id looks the same each time while its slots
    // vary independently. With 5 choices, a hash of 17 picks number 2.
    const auto hashOf = [&](std::string_view slot) { return hash(std::string(id) + ":" + std::string(slot)); };
    const Value& own = seed[kParts[hashOf("role") % std::size(kParts)]];
    for (const Value& slot : seed["slots"].items()) {
      // A list of the chosen role replaces the common list for that slot, it doesn't add to it. An
      // empty list leaves the default from choose() in place.
      const Value& choices = own.has(slot.view()) ? own[slot.view()] : seed["all"][slot.view()];
      if (choices.empty()) continue;
      entries[slot.text()] = choices.at(hashOf(slot.view()) % choices.size()).view();
    }
    readColors(figure()["heroes"][entries["colours"]]);
    // The off hand is decided after the loop, because it depends on the weapon picked there. No
    // height is set here, so the constructor measures it.
    const std::string_view kind = figure()["weapon"][entries["weapon"]]["kind"].view();
    if (kind == "pole" || kind == "heavy" || kind == "slam" || kind == "play") entries["off"] = "none";
  }

  /// The name of the colour that this hero has for a part of his, such as "sleeve"; other names stay as they are.
  std::string colorName(std::string_view name) const {
    // The shade is taken off for the lookup and put back afterwards. If the role of "sleeve" is
    // "main", "sleeve-" becomes "main-". A hero's own role for a part goes before the common one.
    const bool shaded = !name.empty() && isShade(name.back());
    const std::string_view base = shaded ? name.substr(0, name.size() - 1) : name;
    const Value& parts = figure()["parts"];
    if (!parts.contains(base)) return std::string(name);
    const std::string_view role = roles && roles->contains(base) ? (*roles)[base].view() : parts[base].view();
    return std::string(role) + (shaded ? std::string(1, name.back()) : "");
  }

  // Looks for the whole name first, then for a written "#" colour, and only then peels off one
  // shade and calls itself for the rest. Shades can therefore be stacked: "main-+" is "main-"
  // mixed with the shade "+". Each call shortens the name by one letter, so the recursion ends.
  // Names that lead nowhere become a glaring magenta.
  Color ink(std::string_view written) const {
    const std::string name = colorName(written);
    if (name.empty()) return Color::hex(0xFF00FF);
    if (const auto found = colors.find(name); found != colors.end()) return found->second;
    if (name[0] == '#') return color(name);
    if (!isShade(name.back())) return Color::hex(0xFF00FF);
    const Value& shades = figure()["shades"];
    // A shade made for one colour, such as "skin-", goes before the general "-". Its first entry
    // is the colour to mix in, its second the share.
    const Value& shade = shades.contains(name) ? shades[name] : shades[std::string_view(name).substr(name.size() - 1)];
    return ink(std::string_view(name).substr(0, name.size() - 1)).mixed(color(shade.at(0).view()), number(shade, 1));
  }

  Pieces read(const Value& parts) const {
    Pieces pieces;
    for (const Value& part : parts.items()) {
      Piece piece;
      const std::string_view name = part["c"].view();
      piece.kind = part.has("f") ? Piece::Kind::Print : Piece::Kind::Paper;
      piece.shape = Outline::read(part);
      piece.color = ink(name);
      // Judged by the resolved name, so a part whose role is the skin counts as skin too, in any
      // shade. paint() gives such papers a weaker dark edge.
      piece.skin = colorName(name).starts_with("skin");
      piece.z = static_cast<float>(part["z"].number());
      pieces.push_back(std::move(piece));
    }
    return pieces;
  }

  // --- layers

  /// Pieces on one joint can't be one sprite when others come between them. The depth tells them apart: behind the
  /// body, before it, over the eyes, over the hand.
  static int depthOf(Layer::Part part, float z) {
    // A piece with z 50 gets depth 2 on the body but 1 in a hand. Pieces of one joint that share a
    // part and a depth end up in one layer, so moving a limit changes which of them can have
    // something else between them.
    if (z < 9.5f) return 0;
    if (part == Layer::Part::Body) return z < 44 ? 1 : z < 58 ? 2 : 3;
    return z < 66 ? 1 : 2;
  }

  struct LayerAtDepth {
    Layer layer;
    int depth;
  };
  std::vector<LayerAtDepth> found;

  /// Adds pieces to the layers of a joint.
  void attach(Layer::Part part, std::string_view joint, const Pieces& pieces) {
    // The joints must exist by now: pieces for an unknown joint are dropped without a word.
    const std::size_t at = puppet.joint(joint);
    if (at == puppet._joints.size()) return;
    for (const Piece& piece : pieces) {
      // Eyes and mouth stay in one layer each, whatever their z. The whole figure's paint() swaps
      // the pieces layer by layer, so a face split over two layers would have its replacement
      // painted twice.
      const int depth = part == Layer::Part::Eyes || part == Layer::Part::Mouth ? 0 : depthOf(part, piece.z);
      const auto same = [&](const LayerAtDepth& d) {
        return d.layer.part == part && d.layer.joint == at && d.depth == depth;
      };
      auto into = std::ranges::find_if(found, same);
      if (into == found.end()) into = found.insert(found.end(), {{part, at, {}}, depth});
      into->layer.pieces.push_back(piece);
    }
  }

  /// Calls `each` with the chosen entries of a table, which are joined by "+".
  template <class Each>
  void each(const char* table, Each&& each) {
    // Walks through "short+cap" as "short", then "cap": the first "+" is at 5, so 6 letters go;
    // for "cap" the end is its size, 3, and the second min keeps the removal from running past it.
    // A table without a chosen entry gives an empty name and no calls, and unknown names are
    // skipped.
    std::string_view names = entries[table];
    while (!names.empty()) {
      const std::size_t end = std::min(names.find('+'), names.size());
      if (const Value* entry = figure()[table].find(names.substr(0, end))) each(*entry);
      names.remove_prefix(std::min(end + 1, names.size()));
    }
  }

  void buildJoints() {
    const Value& build = figure()["builds"][entries["build"]];
    const Value& sizes = build["size"];
    for (const auto& [name, joint] : figure()["joints"].members()) {
      // Looked up before this joint is added. A parent that isn't there yet gives the current
      // count, which is this joint's own index and marks it as hanging on the root. Parents must
      // therefore come before their children in the data.
      const std::size_t parent = puppet.joint(joint.at(0).view());
      puppet._joints.push_back(
          {name, parent, pointOf(build[joint.at(1).view()]), pointOf(sizes[joint.at(2).view()], {1, 1})});
    }
  }

  void buildLayers() {
    const auto attachAll = [&](const char* table, std::string_view joint) {
      each(table, [&](const Value& parts) { attach(Layer::Part::Body, joint, read(parts)); });
    };
    const Value& shoes = figure()["shoes"][entries["shoes"]];
    // Shoes may bring their own papers for a limb's joint; these replace the usual ones instead of
    // lying over them.
    for (const auto& [joint, parts] : figure()["limbs"].members()) {
      attach(Layer::Part::Body, joint, read(shoes.contains(joint) ? shoes[joint] : parts));
    }
    for (const char* table : {"outfit", "print", "back"}) attachAll(table, "torso");
    // Without eyes the whole face is left out, the mouth and the other sets included, so face()
    // finds nothing for such a hero.
    if (entries["eyes"] != "none") buildFace();
    attachAll("head", "head");
    attachAll("beard", "head");

    const Value& weapon = figure()["weapon"][entries["weapon"]];
    // pose() reads the kind, so it must be set before buildMovements() runs. A weapon without one
    // leaves "fist".
    if (weapon.has("kind")) puppet._kind = weapon["kind"].view();
    puppet._throws = figure()["kinds"][puppet._kind].has("throws");
    attach(Layer::Part::Weapon, weapon["hold"].view() == "F" ? "handF" : "handN", read(weapon["parts"]));
    if (const Value* halo = weapon.find("halo")) puppet._halo = {pointOf(*halo), number(*halo, 2), ink("glow")};
    each("off", [&](const Value& parts) { attach(Layer::Part::OffHand, "handF", read(parts)); });

    // A pin sits on the origin of its joint, the point around which the joint turns. It takes part
    // in the sorting by its z like any other piece.
    for (const auto& [joint, z] : figure()["pins"].members()) {
      Piece pin;
      pin.kind = Piece::Kind::Pin;
      pin.shape = Outline::oval({}, kPinRadius, kPinRadius);
      pin.color = ink("gold");
      pin.z = static_cast<float>(z.number());
      attach(Layer::Part::Body, joint, {pin});
    }

    // The pieces are sorted first, because the layers are then ordered by their front piece, which
    // must be the lowest by that time. Layers whose lowest pieces have z 5 and 12 are painted in
    // that order. front() is there in each layer, as attach() makes one only for a piece. Both
    // sorts are stable, so equal heights keep the order of attaching.
    const auto byHeight = [](const auto& a, const auto& b) { return a.z < b.z; };
    for (LayerAtDepth& d : found) std::ranges::stable_sort(d.layer.pieces, byHeight);
    std::ranges::stable_sort(found, [](const LayerAtDepth& a, const LayerAtDepth& b) {
      return a.layer.pieces.front().z < b.layer.pieces.front().z;
    });
    for (LayerAtDepth& d : found) puppet._layers.push_back(std::move(d.layer));
  }

  void buildFace() {
    each("face", [&](const Value& parts) { attach(Layer::Part::Body, "head", read(parts)); });
    Pieces blush = read(figure()["blush"]);
    for (Piece& piece : blush) {
      if (!piece.skin) piece.color.a *= 0.55f;
    }
    attach(Layer::Part::Body, "head", blush);
    // All sets are read in this hero's colours, so a step of a movement can change the expression
    // without reading the art data again. Only the chosen set becomes a layer. If its name isn't
    // in the table there is no layer, and then paint() has nothing to swap.
    for (const auto& [name, parts] : figure()["eyes"].members()) puppet._eyes.emplace(name, read(parts));
    for (const auto& [name, parts] : figure()["mouth"].members()) puppet._mouths.emplace(name, read(parts));
    if (const Pieces* eyes = puppet.face(Layer::Part::Eyes, entries["eyes"])) attach(Layer::Part::Eyes, "head", *eyes);
    if (const Pieces* mouth = puppet.face(Layer::Part::Mouth, entries["mouth"]))
      attach(Layer::Part::Mouth, "head", *mouth);
  }

  void buildMovements() {
    for (const auto& [name, written] : figure()["animations"].members()) {
      Movement movement;
      movement.loops = written.has("loop");
      // A step lists its pose, milliseconds, ease, changes and cue, in this order: 250 becomes
      // 0.25 seconds. The changes go over the finished pose, so they win over what the weapon and
      // the stance have set.
      for (const Value& step : written["steps"].items()) {
        Movement::Step& made = movement.steps.emplace_back(puppet.pose(step.at(0).view()));
        made.seconds = number(step, 1) / 1000;
        made.ease = easeOf(step.at(2).view());
        made.pose.change(step.at(3));
        made.cue = step.at(4).view();
      }
      puppet._movements.emplace(name, std::move(movement));
    }
  }
};

// The order counts: joints and layers need the chosen entries, attach() needs the joints, and the
// movements need the weapon's kind from buildLayers(). The check for joints also lets paint() use
// the first one without asking.
Puppet::Puppet(std::string_view id) : _id(id) {
  Builder builder(*this);
  builder.choose(id);
  builder.buildJoints();
  if (_joints.empty()) throw std::runtime_error("There are no joints in " + dataPath("art/figure.json"));
  builder.buildLayers();
  builder.buildMovements();
  if (_height > 0) return;
  // Reached when the data gave no height, as for invented ids. Upwards is negative, so a corner at
  // y -120 makes the figure 120 high. Both upper corners are tried because a turned layer has one
  // higher than the other. Held things and the halo count too.
  const Movement::Step stand = pose("stand");
  std::vector<Transform> joints;
  place(stand.pose, joints);
  for (const Layer& layer : _layers) {
    const Rect area = bounds(layer);
    const Transform at = placeOf(layer, joints, stand.pose);
    for (const Vec2 corner : {Vec2{area.x, area.y}, Vec2{area.right(), area.y}})
      _height = std::max(_height, -at(corner).y);
  }
}

std::shared_ptr<const Puppet> Puppet::of(std::string_view id) {
  static std::mutex mutex;
  // Never freed: the worker may still read at the program's end.
  static auto& made = *new std::map<std::string, std::shared_ptr<const Puppet>, std::less<>>;
  id = stem(id);
  // "Model_H001" and "H001" thus share one puppet.
  if (id.starts_with("Model_")) id.remove_prefix(6);
  // Held while the puppet is built, so two threads can't build the same one. The constructor must
  // not call of(), because this mutex can't be locked twice by one thread. If the constructor
  // throws, nothing is stored and the next call tries again.
  const std::lock_guard lock(mutex);
  const auto found = made.find(id);
  if (found != made.end()) return found->second;
  return made.emplace(id, std::make_shared<Puppet>(id)).first->second;
}

std::size_t Puppet::joint(std::string_view name) const {
  const auto found = std::ranges::find_if(_joints, [&](const Joint& joint) { return joint.name == name; });
  return static_cast<std::size_t>(found - _joints.begin());
}

const Pieces* Puppet::face(Layer::Part part, std::string_view name) const {
  const auto& sets = part == Layer::Part::Eyes ? _eyes : _mouths;
  const auto found = sets.find(name);
  return found == sets.end() ? nullptr : &found->second;
}

// Changes are laid over each other: first the pose itself, then what the kind of weapon alters in
// it, then the hero's stance. The name is replaced before that, so an unknown pose gets the full
// "stand" with its stance. The time stays 0 and the cue empty.
Movement::Step Puppet::pose(std::string_view name) const {
  const Value& poses = figure()["poses"];
  if (!poses.contains(name)) name = "stand";
  const Value& written = poses[name];
  Movement::Step step;
  step.pose.change(written["j"]);
  step.pose.change(figure()["kinds"][_kind][name]);
  if (name == "stand") step.pose.change(_stance);
  step.eyes = written["eyes"].view();
  step.mouth = written["mouth"].view();
  step.ease = Ease::linear;
  return step;
}

std::string_view Puppet::unique() const { return figure()["kinds"][_kind]["unique"].view(); }

const Movement* Puppet::movement(std::string_view name) const {
  if (name == "unique") name = unique();
  const auto found = _movements.find(name);
  return found == _movements.end() ? nullptr : &found->second;
}

// One pass is enough because parents have lower indexes than their children. Angles add up along
// the chain: with 10 degrees in the parent and 20 in the joint, its papers are turned by 30. The
// entries are read in the order of the joints, the same that Pose::index() counts in.
void Puppet::place(const Pose& pose, std::vector<Transform>& places) const {
  const Transform root = turned({pose[Pose::kX], pose[Pose::kY]}, pose[Pose::kRoot]);
  places.resize(_joints.size());
  for (std::size_t i = 0; i < _joints.size(); ++i) {
    const Joint& joint = _joints[i];
    places[i] = (joint.parent < i ? places[joint.parent] : root) * turned(joint.place, pose[Pose::kRoot + 1 + i]);
  }
}

Transform Puppet::placeOf(const Layer& layer, const std::vector<Transform>& joints, const Pose& pose) const {
  const Transform& joint = joints[layer.joint];
  if (layer.part != Layer::Part::Weapon && layer.part != Layer::Part::OffHand) return joint;
  // Takes only the position from the hand. The angle is that of the whole figure plus the hand's
  // own entry, for example 10 + 30 = 40 degrees, while the joints between them are left out.
  return turned({joint.tx, joint.ty}, pose[Pose::kRoot] + pose[Pose::kRoot + 1 + layer.joint]);
}

// Held things keep their size whatever the build of the hero. For the rest, paint() multiplies
// this on the right of the place, so papers are stretched along their own axes before they are
// turned.
Transform Puppet::stretchOf(const Layer& layer) const {
  if (layer.part == Layer::Part::Weapon || layer.part == Layer::Part::OffHand) return {};
  return scaled(_joints[layer.joint].size.x, _joints[layer.joint].size.y);
}

void Puppet::paint(Canvas& canvas, const Layer& layer, const Pieces& pieces, const Transform& place,
                   float scale) const {
  // Shadow and edge of the papers follow the scale only within these limits. At scale 3 the drop
  // is 1.8 * 1.7 = 3.06, not 5.4.
  const float edge = std::clamp(scale, 0.7f, 1.7f);
  PaperLook look;
  look.shadowDrop = 1.8f * edge;
  look.edgeRise = 1.4f * edge;
  look.edgeShare = 0.74f;
  look.edge = Color::hex(0xFFE3A6);
  const Transform stretched = place * stretchOf(layer);
  for (const Piece& piece : pieces) {
    if (piece.kind == Piece::Kind::Pin) {
      // Pins take only their position from the layer, so they stay round and upright on a
      // stretched or turned limb. The brown copy lies 0.8 lower and shows as a rim at the bottom.
      canvas.setTransform({scale, 0, 0, scale, place.tx, place.ty});
      canvas.fill(piece.shape.moved(0, 0.8f), Color::hex(0x7A4A1E));
      canvas.fill(piece.shape, piece.color);
      continue;
    }
    canvas.setTransform(stretched);
    if (piece.kind == Piece::Kind::Print) {
      canvas.fill(piece.shape, piece.color);
    } else {
      look.dark = piece.skin ? 0.06f : 0.16f;
      canvas.paper(piece.shape, piece.color, look);
    }
  }
  canvas.setTransform({});
}

void Puppet::paintUnder(Canvas& canvas, const Layer& layer, const Transform& place, float scale) const {
  paintUnder(canvas, std::vector<Placed>{{&layer, place}}, scale);
}

void Puppet::paintUnder(Canvas& canvas, const std::vector<const Layer*>& layers, const Transform& place,
                        float scale) const {
  std::vector<Placed> placed;
  for (const Layer* layer : layers) placed.emplace_back(layer, place);
  paintUnder(canvas, placed, scale);
}

// Gathers the papers of all the layers into one silhouette, so the outline runs around the group
// and not around each limb. Prints and pins add nothing to it. The shadow goes first, shifted by
// 6, 8 at scale 2; the halo then shines over it, and the outline covers both.
void Puppet::paintUnder(Canvas& canvas, const std::vector<Placed>& layers, float scale) const {
  Canvas::Shapes shapes;
  for (const auto& [layer, place] : layers) {
    canvas.setTransform(place * stretchOf(*layer));
    for (const Piece& piece : layer->pieces) {
      if (piece.kind == Piece::Kind::Paper) canvas.gather(shapes, piece.shape);
    }
  }
  canvas.silhouette(shapes, outlineWidth(scale), kShadow, kShadowShift * scale);
  for (const auto& [layer, place] : layers) {
    if (layer->part != Layer::Part::Weapon || _halo.radius <= 0) continue;
    canvas.setTransform(place);
    canvas.glow(_halo.at, _halo.radius, _halo.radius, _halo.color.withAlpha(150));
  }
  canvas.silhouette(shapes, outlineWidth(scale), kOutline);
  canvas.setTransform({});
}

void Puppet::paint(Canvas& canvas, const Movement::Step& step, Vec2 ground, float scale) const {
  const Transform base{scale, 0, 0, scale, ground.x, ground.y};
  std::vector<Transform> joints;
  place(step.pose, joints);
  const auto placed = [&](const Layer& layer) { return base * placeOf(layer, joints, step.pose); };
  const auto isFace = [](const Layer& layer) {
    return layer.part == Layer::Part::Eyes || layer.part == Layer::Part::Mouth;
  };

  // The rod starts at the first joint, so the hip has to stay first in the data. The wide dark
  // line goes under the narrow light one and leaves (4 - 2.1) / 2 = 0.95 of dark on each side.
  const Transform& hip = joints[0];
  canvas.setTransform(base);
  canvas.line({{hip.tx, hip.ty}, {0, 0}}, kRodEdge * scale, kRodDark);
  canvas.line({{hip.tx, hip.ty}, {0, 0}}, kRodWidth * scale, kRodLight);

  std::vector<Placed> under;
  for (const Layer& layer : _layers) {
    // Eyes and mouth are left out, so the outline doesn't depend on the expression.
    if (!isFace(layer)) under.emplace_back(&layer, placed(layer));
  }
  paintUnder(canvas, under, scale);
  for (const Layer& layer : _layers) {
    // An empty name keeps the hero's own face, and so does one that face() doesn't know.
    const std::string_view wanted = layer.part == Layer::Part::Eyes    ? step.eyes
                                    : layer.part == Layer::Part::Mouth ? step.mouth
                                                                       : "";
    const Pieces* other = wanted.empty() ? nullptr : face(layer.part, wanted);
    paint(canvas, layer, other ? *other : layer.pieces, placed(layer), scale);
  }
}

// Works in the layer's own space before any turn, so scaling by the two factors of the stretch is
// enough. The extreme starting values give way to the first piece; a layer without pieces would
// end up with a negative size.
Rect Puppet::bounds(const Layer& layer) const {
  const Transform size = stretchOf(layer);
  float left = 1e9f, top = 1e9f, right = -1e9f, bottom = -1e9f;
  const auto include = [&](const Rect& area) {
    left = std::min(left, area.x);
    top = std::min(top, area.y);
    right = std::max(right, area.right());
    bottom = std::max(bottom, area.top());
  };
  for (const Piece& piece : layer.pieces) {
    const Rect area = piece.shape.bounds();
    include({area.x * size.a, area.y * size.d, area.width * size.a, area.height * size.d});
  }
  // Each weapon layer counts the halo, because paintUnder() draws it for each of them. It isn't
  // stretched there either.
  if (layer.part == Layer::Part::Weapon && _halo.radius > 0) {
    include({_halo.at.x - _halo.radius, _halo.at.y - _halo.radius, 2 * _halo.radius, 2 * _halo.radius});
  }
  return {left, top, right - left, bottom - top};
}

}  // namespace qel::art

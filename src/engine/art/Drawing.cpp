#include "engine/art/Drawing.h"

#include <algorithm>
#include <string>

#include "engine/art/Art.h"
#include "engine/art/Icons.h"
#include "engine/art/Portrait.h"
#include "engine/art/Scenery.h"

namespace qel::art {

namespace {

/// The id of the model that a picture's name speaks of: "tx_portraitpic_Model_H002" is H002; empty when it names none.
std::string modelIn(std::string_view stem) {
  constexpr std::string_view kMark = "Model_";
  const std::size_t at = stem.rfind(kMark);
  if (at != stem.npos) return std::string(stem.substr(at + kMark.size()));
  return data("figure")["heroes"].contains(stem) ? std::string(stem) : "";
}

/// The drawing of a place in a view: "court/home".
Drawing placeOf(std::string_view name) {
  const std::size_t cut = std::min(name.find('/'), name.size());
  const Scenery scenery(name.substr(0, cut), name.substr(std::min(cut + 1, name.size())));
  return {scenery.area().size(), true, [=](float scale) { return scenery.paint(scale); }};
}

/// The place that the name of a background speaks of.
std::string placeIn(std::string_view stem) {
  const Value& cards = data("places")["cards"];
  if (cards.contains(stem)) return cards[stem].text();
  for (const auto& [place, parts] : data("places")["places"].members()) {
    if (stem.find(place) != stem.npos) return std::string(place);
  }
  return "";
}

}  // namespace

Drawing drawingOf(std::string_view name) {
  constexpr std::string_view kPlace = "place:";
  if (name.starts_with(kPlace)) return placeOf(name.substr(kPlace.size()));
  const std::string id(stem(name));
  if (const std::string model = modelIn(id); !model.empty()) {
    const bool known = data("figure")["heroes"].contains(model);
    for (const char* mark : {"head", "portraitpic", "tx_"}) {
      if (id.find(mark) != id.npos)
        return {{98, 98}, known, [model](float scale) { return paintHead(model, 98, scale); }};
    }
    constexpr Size kSize{240, 260};
    return {kSize, known, [=](float scale) { return paintFigure(model, "stand", kSize, 1, scale); }};
  }
  // An icon's own name may hold that of a place: "schoolDay".
  const std::string place = hasIcon(id) ? "" : placeIn(id);
  if (!place.empty() || name.find("/scene/") != name.npos) {
    Drawing whole = placeOf((place.empty() ? id : place) + "/battle");
    whole.known = !place.empty();
    return whole;
  }
  if (hasSign(id) && !hasIcon(id)) {
    return {{40, 40}, true, [id](float scale) { return paintSign(id, 40, scale, Color::hex(0xFFF4DE)); }};
  }
  return {{64, 64}, hasIcon(id), [id](float scale) { return paintIcon(id, 64, scale); }};
}

}  // namespace qel::art

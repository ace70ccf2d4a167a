#include "engine/art/Drawing.h"

#include <string>

#include "engine/art/Art.h"
#include "engine/art/Icons.h"
#include "engine/art/Portrait.h"

namespace qel::art {

namespace {

/// The id of the model that a picture's name speaks of: "tx_portraitpic_Model_H002" is H002; empty when it names none.
std::string modelIn(std::string_view stem) {
  constexpr std::string_view kMark = "Model_";
  const std::size_t at = stem.rfind(kMark);
  if (at != stem.npos) return std::string(stem.substr(at + kMark.size()));
  return data("figure")["heroes"].contains(stem) ? std::string(stem) : "";
}

}  // namespace

Drawing drawingOf(std::string_view name) {
  const std::string id(stem(name));
  if (const std::string model = modelIn(id); !model.empty()) {
    const bool known = data("figure")["heroes"].contains(model);
    for (const char* mark : {"head", "portraitpic", "tx_"}) {
      if (id.find(mark) != id.npos) return {{98, 98}, known, [model](float scale) { return paintHead(model, 98, scale); }};
    }
    constexpr Size kSize{240, 260};
    return {kSize, known, [=](float scale) { return paintFigure(model, "stand", kSize, 1, scale); }};
  }
  if (hasSign(id) && !hasIcon(id)) {
    return {{40, 40}, true, [id](float scale) { return paintSign(id, 40, scale, Color::hex(0xFFF4DE)); }};
  }
  return {{64, 64}, hasIcon(id), [id](float scale) { return paintIcon(id, 64, scale); }};
}

}  // namespace qel::art

#include "engine/art/Drawing.h"

#include <string>

#include "engine/art/Art.h"
#include "engine/art/Icons.h"

namespace qel::art {

Drawing drawingOf(std::string_view name) {
  const std::string id(stem(name));
  if (hasSign(id) && !hasIcon(id)) {
    return {{40, 40}, true, [id](float scale) { return paintSign(id, 40, scale, Color::hex(0xFFF4DE)); }};
  }
  return {{64, 64}, hasIcon(id), [id](float scale) { return paintIcon(id, 64, scale); }};
}

}  // namespace qel::art

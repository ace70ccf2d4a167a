#pragma once

#include <memory>
#include <string_view>

#include "engine/Figure.h"

namespace qel {

/// A hero's figure, scaled to `height`, but never enlarged by more than `largest`, because it would look coarse.
std::unique_ptr<Figure> fittingFigure(std::string_view heroId, float height, float largest);
/// Puts a hero's figure into the middle of `place`, standing on its lower edge.
Figure& standHero(Node& place, std::string_view heroId, float height);

}  // namespace qel

#pragma once

#include <memory>
#include <string_view>

#include "engine/Figure.h"

namespace qel {

/// A hero as high as its place. Small ones stay smaller than that: beyond `largest`, papers would look coarse.
std::unique_ptr<Figure> fittingFigure(std::string_view heroId, float height, float largest);
/// Stands one in the middle of a place.
Figure& standHero(Node& place, std::string_view heroId, float height);

}  // namespace qel

#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "common/Value.h"

namespace qel {

class ConfigReader;
class Figure;

/// What a figure's movement names at a moment of its own: a blow lands, the screen shakes, a sound plays. Whoever shows
/// the figure decides what comes of it.
struct AnimationEvent {
  // "hit", "shake", "rockScr" ...
  std::string name;
  Value params;
};

/// Binds the events that the table "SkillTimeline" has for the movement that the figure has just begun: those of this
/// figure ("H002_skill1"), else those of the movement, whoever makes it ("leap"). The next movement forgets them.
void bindSkillTimeline(ConfigReader& config, std::string_view model, Figure& figure,
                       std::function<void(const AnimationEvent&)> fire);

}  // namespace qel

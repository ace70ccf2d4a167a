#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "common/Value.h"

namespace qel {

class ConfigReader;
class Figure;

/// An event at a certain moment of a figure's movement: a hit, a shaking screen, a sound. The code that shows the
/// figure decides what happens at this event.
struct AnimationEvent {
  // The kind of event: "hit", "shake", "rockScr" and so on.
  std::string name;
  Value params;
};

/// Binds the events that the table "SkillTimeline" has for the movement that the figure has just begun: those of this
/// figure ("H002_skill1"), or else those of the movement for all figures ("leap"). The next movement removes them.
void bindSkillTimeline(ConfigReader& config, std::string_view model, Figure& figure,
                       std::function<void(const AnimationEvent&)> fire);

}  // namespace qel

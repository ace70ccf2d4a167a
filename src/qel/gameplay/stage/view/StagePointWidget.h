#pragma once

#include "qel/base/BaseWidget.h"

namespace qel {

class BaseStagePoint;

/// One point on a map of the campaign: its disc, stars and name, and the portrait of a boss.
class StagePointWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/StagePointWidget.csb";
  /// The position of the disc's middle in the layout, as shares of the layout's size.
  static constexpr Vec2 kFoot{0.5f, 84.0f / 132};

  struct Data {
    const BaseStagePoint* point = nullptr;
  };
  StagePointWidget(Client& client, Node& view, Data data);

  const BaseStagePoint& getPoint() const { return _point; }
  /// `chosen` is true for the point where the player goes on. The hero stands on its disc, so the disc shows nothing
  /// else.
  void updateView(bool chosen);
  /// Lets the point appear with an animation after `wait` seconds.
  void showUnlockAnim(float wait);
  /// Lets the point jump after `wait` seconds. Used when the whole map is passed.
  void showPointAllPassAnim(float wait);

 private:
  void showRewardState();
  const BaseStagePoint& _point;
};

}  // namespace qel

#pragma once

#include "qel/base/BaseWidget.h"

namespace qel {

class BaseStagePoint;

/// One point on a chapter map: its disc, its stars, its name, and who waits there.
class StagePointWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/StagePointWidget.csb";
  /// The middle of the disc in the layout, in shares of its size.
  static constexpr Vec2 kFoot{0.5f, 84.0f / 132};

  struct Data {
    const BaseStagePoint* point = nullptr;
  };
  StagePointWidget(Client& client, Node& view, Data data);

  const BaseStagePoint& getPoint() const { return _point; }
  /// `chosen`: the player goes on here, so the disc is free for the hero.
  void updateView(bool chosen);
  /// Lets the point spring up after `wait` seconds.
  void showUnlockAnim(float wait);
  /// Lets the point hop after `wait` seconds, when the whole map is passed.
  void showPointAllPassAnim(float wait);

 private:
  void showRewardState();
  const BaseStagePoint& _point;
};

}  // namespace qel

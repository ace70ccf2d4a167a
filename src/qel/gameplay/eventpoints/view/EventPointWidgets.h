#pragma once

#include <string>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/eventpoints/controller/EventPointsSystem.h"

namespace qel {

class BaseEventPoint;
class Sprite;

/// Base of the event points' widgets: a small picture, or only an area to tap where the background shows something. The
/// widget is visible when the player is far enough, and until the event point is found. By its row an event point may
/// also stay visible.
class BaseEventPointsWidget : public BaseWidget {
 public:
  struct Data {
    BaseEventPoint* point = nullptr;
  };
  BaseEventPointsWidget(Client& client, Node& view, Data data);

  virtual void updateView();

 protected:
  virtual void onClickView() = 0;
  BaseEventPoint& point() const { return _point; }
  const Value& event() const { return _point.getEvent(); }
  /// Replaces the picture from the row; "" hides it.
  void setPicture(std::string_view icon);

  /// Moves the picture, to show that the tap has had an effect.
  void wobble();
  /// Gives the reward: at once, or in a popup if there is a text for it.
  void doRewardEvent();
  /// Requests the reward from the server and shows it. `choices` has what the player has chosen in a story.
  void trigger(Value choices = {});
  /// Shows the reward in a popup that lets the player take it. Without `textKey` the popup has the event point's own
  /// text.
  void showDescRewardView(std::string textKey = {});
  /// Shows a popup with only a text.
  void showMessage(std::string_view textKey);

 private:
  BaseEventPoint& _point;
  Sprite& _picture;
};

/// Creates the widget for the event point's type. The widget lives as long as the screen.
void createEventPointWidget(ScreenPart& screen, Node& parent, BaseEventPoint& point);

}  // namespace qel

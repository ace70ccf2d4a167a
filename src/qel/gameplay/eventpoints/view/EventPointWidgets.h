#pragma once

#include <string>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/eventpoints/controller/EventPointsSystem.h"

namespace qel {

class BaseEventPoint;
class Sprite;

/// An event point on a screen: a small picture, or a spot where something is painted already. It shows when the player
/// has come far enough, and is gone once found unless its row says otherwise.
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
  /// Another picture than the row's; "" for none.
  void setPicture(std::string_view icon);

  /// Touched, and still there.
  void wobble();
  /// Found: at once, or with a few words and a button to take it.
  void doRewardEvent();
  void trigger(Value choices = {});
  /// What it gives, to be taken in a popup; with the point's own text unless another is told.
  void showDescRewardView(std::string textKey = {});
  /// Only words.
  void showMessage(std::string_view textKey);

 private:
  BaseEventPoint& _point;
  Sprite& _picture;
};

/// The widget that fits the point's kind. It lives as long as the screen.
void createEventPointWidget(ScreenPart& screen, Node& parent, BaseEventPoint& point);

}  // namespace qel

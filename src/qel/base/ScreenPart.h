#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/Node.h"
#include "qel/base/Actor.h"

namespace qel {

class Label;

/// What view mediators and widgets share: a node of their own, and everything that fills it and listens to it.
class ScreenPart : public Actor {
 public:
  ScreenPart(Client& client, Node& view) : Actor(client), _view(view) {}
  ~ScreenPart() override;

  Node& view() const { return _view; }
  /// "main.btn_ok"; a missing node throws and names the layout.
  Node& child(std::string_view path) const { return _view.child(path); }

  /// Calls `handler` for each tap on the node, with a sound. A second onTap for the same node replaces the first:
  ///   onTap("main.btn_buy", &BuyEnergyMediator::onClickBuy);
  template <class Self>
  void onTap(std::string_view path, void (Self::*handler)()) {
    onTap(path, [this, handler] { (static_cast<Self*>(this)->*handler)(); });
  }
  void onTap(std::string_view path, std::function<void()> handler) { onTap(child(path), std::move(handler)); }
  void onTap(Node& node, std::function<void()> handler);

  /// Shows the node at `note` while a finger rests on the one at `path`, and after a tap until it can have been read
  /// or the next tap.
  void showWhileHeld(std::string_view path, std::string_view note);
  /// Calls `pressed` with true when a finger goes down on the node, and with false when it has left.
  void whilePressed(Node& node, std::function<void(bool)> pressed);

  /// The text of a label, or of the caption of a button.
  void setText(std::string_view path, std::string_view text);
  /// Text with marks such as <b>, for a node of the kind "rich". Marks in what fills a key's ${names} stay text.
  void setRichText(std::string_view path, std::string_view markup);
  void setRichText(std::string_view path, std::string_view key, const Value& params);
  Label& label(std::string_view path) const;

  /// Makes a widget on a child. The widget lives as long as this object.
  ///   auto& price = bindWidget<PriceWidget>("main.price", {.currency = "IR_Gold", .amount = 300});
  template <class Widget>
  Widget& bindWidget(std::string_view path, typename Widget::Data data = {}) {
    return bindWidget<Widget>(child(path), std::move(data));
  }
  template <class Widget>
  Widget& bindWidget(Node& node, typename Widget::Data data = {}) {
    if constexpr (std::is_constructible_v<Widget, Client&, Node&, typename Widget::Data>)
      return autoManageObject(std::make_unique<Widget>(client(), node, std::move(data)));
    else
      return autoManageObject(std::make_unique<Widget>(client(), node));
  }
  /// A widget on a new node from its own layout, added to `parent`.
  template <class Widget>
  Widget& addWidget(Node& parent, typename Widget::Data data = {}) {
    return bindWidget<Widget>(addLayout(parent, Widget::kLayout), std::move(data));
  }
  /// Keeps an object, such as a TabController, as long as this one lives.
  template <class Object>
  Object& autoManageObject(std::unique_ptr<Object> object) {
    Object& managed = *object;
    _managed.push_back(std::move(object));
    return managed;
  }
  /// Ends a bound widget early; its node stays.
  void dispose(const Owner& object);

  /// Ends all callbacks of this object and of its widgets.
  void silenceAll();

  /// Calls `callback` every so many seconds, as long as this object lives.
  void every(float seconds, std::function<void()> callback);
  /// Calls `callback` once after so many seconds, if this object still lives.
  void after(float seconds, std::function<void()> callback);
  /// Like every(), for questions to the server: pauses while there is no connection, and asks at once when it is back.
  void askEvery(float seconds, std::function<void()> ask);

  /// Shows a red point on a node's corner while `check` is true. It runs again whenever the player's data has changed.
  void redPoint(std::string_view path, std::function<bool()> check) { redPoint(child(path), std::move(check)); }
  Node& redPoint(Node& node, std::function<bool()> check);
  /// Shows a green point on a node's corner while `check` is true, for what the player may do but need not.
  void greenPoint(std::string_view path, std::function<bool()> check);
  /// A red point with the number that `count` returns; hidden for 0.
  void numberRedPoint(std::string_view path, std::function<int()> count);
  /// A badge of the screen's own: `refresh` shows or hides `point` whenever red points are refreshed.
  void badge(Node& point, std::function<void()> refresh);
  void refreshRedPoints();

  /// Lets tutorials and tours find a node by name ("home.stage_btn") and press it as a tap does.
  void setClickEnv(std::string_view key, Node& node, std::function<void()> press = {});
  void setClickEnv(std::string_view key, std::string_view path) { setClickEnv(key, child(path)); }
  /// Tells a waiting tutorial or tour that the player got here: "enter_skill_view".
  void notifyWaiting(std::string_view signal);

 private:
  static Node& addLayout(Node& parent, const char* layout);
  Node& _view;
  std::map<const Node*, Connection> _taps, _presses;
  std::vector<std::unique_ptr<Owner>> _managed;
  // The functions that refresh the badges. Each is freed with its badge's node.
  std::vector<std::weak_ptr<std::function<void()>>> _redPoints;
};

}  // namespace qel

#pragma once

#include <string>
#include <string_view>

#include "common/Event.h"
#include "common/Owner.h"
#include "common/Value.h"
#include "qel/base/Client.h"
#include "qel/base/View.h"

namespace qel {

struct PopupOptions;

/// Base of systems and services: one of each kind lives in the client, is made on first use and ends with the game.
///
///   class BagSystem : public Actor {
///    public:
///     explicit BagSystem(Client& client) : Actor(client) {}
///   };
///   client.get<BagSystem>().sell(item);
class Actor : public Owner {
 public:
  explicit Actor(Client& client) : _client(client) {}

  Client& client() const { return _client; }
  World& world() const { return _client.world(); }
  /// The one system, service or widget helper of its kind.
  template <class System>
  System& get() const {
    return _client.get<System>();
  }

  template <class Data>
  void dispatch(const Event<Data>& event, const std::type_identity_t<Data>& data = {}) const {
    _client.world().dispatch(event, data);
  }
  /// mapEvent(EVT_RESET_DONE, &BagSystem::refresh): the handler takes the event's data, or nothing.
  template <class Data, class Self>
  void mapEvent(const Event<Data>& event, void (Self::*handler)()) {
    mapEvent<Data>(event, [this, handler](const Data&) { (static_cast<Self*>(this)->*handler)(); });
  }
  template <class Data, class Self>
  void mapEvent(const Event<Data>& event, void (Self::*handler)(const Data&)) {
    mapEvent<Data>(event, [this, handler](const Data& data) { (static_cast<Self*>(this)->*handler)(data); });
  }
  template <class Data>
  void mapEvent(const Event<Data>& event, std::type_identity_t<std::function<void(const Data&)>> handler) {
    keep(_client.world().events().template on<Data>(event, std::move(handler)));
  }

  /// The text of a key, with its ${names} filled in.
  std::string text(std::string_view key, const Value& params = {}) const;
  /// A short message over everything; it goes by itself.
  void showTip(std::string_view text) const;
  void showTip(std::string_view text, float seconds) const;

  /// Shows a full view above the one that is there, which comes back when the new one is dismissed.
  template <class Data>
  void push(const View<Data>& view, std::type_identity_t<Data> data = {}) const {
    pushRoute(Route::to(view, std::move(data)));
  }
  /// Shows a full view in place of the one that is there.
  template <class Data>
  void switchView(const View<Data>& view, std::type_identity_t<Data> data = {}) const {
    switchRoute(Route::to(view, std::move(data)));
  }

  /// Shows a popup. `closed` runs when it closes, with its answer (the defaults, when it was only closed), unless this
  /// object is gone by then:
  ///
  ///   popup(kAlertView, {.content = text("SELL_SURE")}, [this](const AlertAnswer& answer) {
  ///     if (answer.response == AlertResponse::kOK) sell();
  ///   });
  template <class Data, class Answer>
  void popup(const Popup<Data, Answer>& view, std::type_identity_t<Data> data = {},
             std::type_identity_t<std::function<void(const Answer&)>> closed = {}) {
    showPopup(Route::to(view, std::move(data)), answerTo<Answer>(std::move(closed)));
  }
  template <class Data, class Answer>
  void popup(const Popup<Data, Answer>& view, std::type_identity_t<Data> data,
             std::type_identity_t<std::function<void(const Answer&)>> closed, const PopupOptions& options) {
    showPopup(Route::to(view, std::move(data)), answerTo<Answer>(std::move(closed)), &options);
  }

  /// Follows a "view://" link. False when it leads nowhere.
  bool openLink(std::string_view link, const Value& extra = {}) const;

 private:
  void pushRoute(Route route) const;
  void switchRoute(Route route) const;
  void showPopup(Route route, std::function<void(const Payload&)> closed, const PopupOptions* options = nullptr) const;
  template <class Answer>
  std::function<void(const Payload&)> answerTo(std::function<void(const Answer&)> closed) {
    if (!closed) return {};
    return bind([closed = std::move(closed)](const Payload& answer) { closed(answer.as<Answer>()); });
  }

  Client& _client;
};

}  // namespace qel

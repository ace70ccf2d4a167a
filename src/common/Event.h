#pragma once

#include <functional>
#include <map>
#include <string>
#include <typeindex>

#include "common/Owner.h"

namespace qel {

/// For events, views and answers that carry nothing.
struct None {
  template <class F>
  void fields(F&) {}
};

/// The typed key of an event: inline constexpr Event<ItemSold> EVT_SELL_ITEM_SUCC{"EVT_SELL_ITEM_SUCC"};
template <class Data = None>
struct Event {
  const char* name;
};

/// Brings events from whoever dispatches them to whoever listens, at once and in the order of listening.
class EventDispatcher {
 public:
  template <class Data>
  [[nodiscard]] Connection on(const Event<Data>& event, std::function<void(const Data&)> listener) {
    return channel(event.name, typeid(Data)).connect([listener = std::move(listener)](const void* data) {
      listener(*static_cast<const Data*>(data));
    });
  }

  template <class Data>
  void dispatch(const Event<Data>& event, const std::type_identity_t<Data>& data = {}) {
    channel(event.name, typeid(Data))(&data);
  }

 private:
  struct Channel {
    std::type_index type;
    Signal<const void*> signal;
  };

  /// An event with two kinds of data is a mistake of ours and throws.
  Signal<const void*>& channel(const char* name, std::type_index type);

  std::map<std::string, Channel, std::less<>> _channels;
};

}  // namespace qel

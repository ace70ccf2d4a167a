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

/// Calls the listeners of an event at once, in the order in which they were added.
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

  /// Throws when the same event is used with two types of data, because that is a programming error.
  Signal<const void*>& channel(const char* name, std::type_index type);

  std::map<std::string, Channel, std::less<>> _channels;
};

}  // namespace qel

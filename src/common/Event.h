#pragma once

#include <functional>
#include <map>
#include <stdexcept>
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

  Signal<const void*>& channel(const char* name, std::type_index type) {
    const auto [found, made] = _channels.try_emplace(name, Channel{type, {}});
    if (found->second.type != type) throw std::logic_error(std::string("Event with two kinds of data: ") + name);
    return found->second.signal;
  }

  std::map<std::string, Channel, std::less<>> _channels;
};

}  // namespace qel

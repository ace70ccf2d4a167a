/*
 * Keeps one channel for each event name. The first use, listening or dispatching, creates it and
 * fixes its type.
 */
#include "common/Event.h"

#include <stdexcept>

namespace qel {

Signal<const void*>& EventDispatcher::channel(const char* name, std::type_index type) {
  const auto [found, made] = _channels.try_emplace(name, Channel{type, {}});
  if (found->second.type != type) throw std::logic_error(std::string("Event with two kinds of data: ") + name);
  return found->second.signal;
}

}  // namespace qel

#pragma once

#include <functional>
#include <type_traits>

namespace qel {

/// For what stands between Server::handle and its handlers: calls one with what is known by then, and at the end with
/// what was asked for, if it takes that.
template <class Handler, class Params, class... Known>
decltype(auto) callHandler(const Handler& handler, const Params& asked, Known&... known) {
  if constexpr (std::is_invocable_v<const Handler&, Known&..., const Params&>)
    return std::invoke(handler, known..., asked);
  else
    return std::invoke(handler, known...);
}

}  // namespace qel

#pragma once

#include <functional>
#include <type_traits>

namespace qel {

/// Calls the handler of a request with `known`, and with the request's parameters `asked` at the end if it takes them.
/// For wrappers of Server::handle that look something up before the handler runs.
template <class Handler, class Params, class... Known>
decltype(auto) callHandler(const Handler& handler, const Params& asked, Known&... known) {
  if constexpr (std::is_invocable_v<const Handler&, Known&..., const Params&>)
    return std::invoke(handler, known..., asked);
  else
    return std::invoke(handler, known...);
}

}  // namespace qel

#pragma once

/// The request by which developers change a server that was started with `--debug`. Other servers refuse it.
namespace qel::protocol::debug {

/// {op, values: {name: text}} -> {text: a message for the developer, or ""}
inline constexpr int kDebugOperation = 10998;

}  // namespace qel::protocol::debug

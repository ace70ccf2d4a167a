#pragma once

/// What makers of the game do to a server that was started for them (`--debug`); any other refuses it.
namespace qel::protocol::debug {

/// {op, values: {name: text}} -> {text: what to tell whoever asked, or nothing}
inline constexpr int kDebugOperation = 10998;

}  // namespace qel::protocol::debug

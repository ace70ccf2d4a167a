#pragma once

/// The posters that players see when they come back: {} -> {posters: [{id, name, desc, button, hero, priority, link,
/// url}]}. `name`, `desc` and `button` are text keys or texts; `url` is a picture to show, without one `hero` stands
/// there.
namespace qel::protocol::popup {

inline constexpr int kGetPosters = 10018;

}  // namespace qel::protocol::popup

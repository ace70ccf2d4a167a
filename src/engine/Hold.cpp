#include "engine/Hold.h"

#include "engine/Stage.h"

namespace qel {
namespace {

// Design pixels by which a resting finger still trembles.
constexpr float kTremble = 14;

struct Holding {
  std::function<void()> callback;
  float delay, interval;
  Connection timer;
};

}  // namespace

Connection onHold(Node& node, std::function<void()> callback, float delay, float interval) {
  auto state = std::make_shared<Holding>(Holding{std::move(callback), delay, interval, {}});
  return node.touched().connect([state](Node& sender, const Touch& touch) {
    if (touch.phase != Touch::Phase::Began) {
      if (touch.phase != Touch::Phase::Moved || (touch.at - touch.start).length() > kTremble) state->timer.disconnect();
      return;
    }
    if (!sender.stage()) return;
    // The node may go while the finger rests on it; its own callbacks end with it.
    state->timer = sender.stage()->scheduler().after(state->delay, sender.bind([&sender, weak = std::weak_ptr(state)] {
      const auto state = weak.lock();
      if (!state) return;
      sender.cancelTap();
      if (state->interval > 0 && sender.stage())
        state->timer = sender.stage()->scheduler().every(state->interval, sender.bind([weak](float) {
          if (const auto state = weak.lock()) state->callback();
        }));
      state->callback();
    }));
  });
}

}  // namespace qel

#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/Node.h"

namespace qel {

class Client;
class GuideWidget;

/// A hint that holds nobody up: a hand that taps on something, and a few words. The next touch takes it away, wherever
/// it lands, and does what it was meant for.
class WeakGuideWidget : public Node {
 public:
  struct Data {
    std::string text;
    // From the middle of what it points at.
    Vec2 guideAnimOffset, textOffset;
    // The words stand so high in the middle of the screen instead.
    float textFoot = 0;
  };
  /// Over everything on `screen`, which must be laid out.
  static WeakGuideWidget& show(Client& client, Node& screen, const Node& target, const Data& data);
  /// The same once in a player's life: `note` is what remembers it. While a tutorial points at things, it waits for
  /// another visit.
  static void showOnce(Client& client, std::string_view note, Node& screen, const Node& target, const Data& data);

  WeakGuideWidget(Client& client, const Data& data);
  ~WeakGuideWidget() override;
  bool hits(Vec2) const override { return true; }
  bool onTouch(const Touch& touch) override;
  void update(float seconds) override;

 private:
  std::unique_ptr<GuideWidget> _hand;
  const Node* _target = nullptr;
  Node* _words = nullptr;
  float _foot = 0;
};

}  // namespace qel

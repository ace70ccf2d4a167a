#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/Node.h"

namespace qel {

class Client;
class GuideWidget;

/// A hint that blocks nothing: a hand that taps on a target, and a short text. The next touch anywhere removes the
/// hint, and still reaches what is touched.
class WeakGuideWidget : public Node {
 public:
  struct Data {
    std::string text;
    // From the middle of the target to the hand, and to the text.
    Vec2 guideAnimOffset, textOffset;
    // When not 0, the text stands in the middle of the screen instead, this many pixels above the lower edge.
    float textFoot = 0;
  };
  /// Shows a hint over everything on `screen`, which must be laid out.
  static WeakGuideWidget& show(Client& client, Node& screen, const Node& target, const Data& data);
  /// Shows the hint only once to each player; `note` is the name under which that is remembered. While a tutorial runs
  /// nothing is shown, so the hint comes at the player's next visit.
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

#pragma once

#include "engine/widgets/ScrollView.h"

namespace qel {

/// A scroll view that comes to rest only at whole pages, each as large as the view.
class PageView : public ScrollView {
 public:
  explicit PageView(Toward toward = Toward::Right) : ScrollView(toward) { setBar(false); }

  /// The page that is shown, counted from 1.
  int page() const;
  int pages() const;
  void showPage(int page, bool animated = true);
  Signal<int>& pageChanged() { return _pageChanged; }
  /// Places the content's children side by side, a page for each.
  void laidOut() override;
  std::unique_ptr<Node> clone() const override;

 protected:
  PageView(ForClone, Toward toward) : ScrollView(ForClone{}, toward) {}
  Vec2 restFor(Vec2 offset, Vec2 speed) const override;
  bool rests() const override { return true; }
  void offsetChanged() override;

 private:
  float pageLength() const { return toward() == Toward::Down ? size().height : size().width; }
  int _shown = 1;
  Signal<int> _pageChanged;
};

}  // namespace qel

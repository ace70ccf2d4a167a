#pragma once

#include "qel/base/ScreenPart.h"

namespace qel {

/// A reusable piece of a screen, bound to a node: by bindWidget on a part of a layout, or by addWidget with the layout
/// in kLayout. `Data` is what it is made with; a widget that needs none declares none.
///
///   class PriceWidget : public BaseWidget {
///    public:
///     static constexpr const char* kLayout = "asset/ui/PriceWidget.csb";
///     struct Data { std::string currency; int amount = 0; };
///     PriceWidget(Client& client, Node& view, Data data);
///   };
class BaseWidget : public ScreenPart {
 public:
  using Data = None;
  using ScreenPart::ScreenPart;
  void setVisible(bool visible) { view().setVisible(visible); }
  bool isVisible() const { return view().visible(); }
};

}  // namespace qel

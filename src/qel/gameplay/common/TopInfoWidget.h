#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/base/BaseWidget.h"

namespace qel {

class QelAreaViewMediator;

/// The upper edge of a full screen: the way back, the title, and what the player holds of the currencies that matter
/// here. A tap on a currency tells where it comes from.
class TopInfoWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/TopInfoWidget.csb";
  struct Data {
    std::string title;
    // Ids of currencies or items, from left to right.
    std::vector<std::string> currencyInfo;
    // Called by the back button; without it there is none.
    std::function<void()> btnHandler;
  };
  TopInfoWidget(Client& client, Node& view, Data data);

  void updateTitle(std::string_view title) { setText("title", title); }
  void setCurrencies(std::vector<std::string> ids);
  Node& getBtnBack() const { return child("btn_back"); }
  /// The bar of a currency, for things that fly there; null when it is not shown.
  Node* getBarNode(std::string_view currency) const;

 private:
  void refresh();
  void fitTitle();
  std::vector<std::string> _currencies;
};

/// Adds the widget to a full view. Its back button leaves the view:
///   showTopInfo(*this, text("Bag_Title"), {CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
TopInfoWidget& showTopInfo(QelAreaViewMediator& screen, std::string_view title,
                           const std::vector<std::string_view>& currencies = {});

}  // namespace qel

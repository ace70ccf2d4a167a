#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/base/BaseWidget.h"

namespace qel {

class QelAreaViewMediator;

/// The upper edge of a full screen: the back button, the title, and how much the player has of some currencies. A tap
/// on a currency opens a popup about it.
class TopInfoWidget : public BaseWidget {
 public:
  static constexpr const char* kLayout = "asset/ui/TopInfoWidget.csb";
  struct Data {
    std::string title;
    // Ids of currencies or items, from left to right.
    std::vector<std::string> currencyInfo;
    // Called by the back button. Without this function there is no back button.
    std::function<void()> btnHandler;
  };
  TopInfoWidget(Client& client, Node& view, Data data);

  void updateTitle(std::string_view title) { setText("title", title); }
  void setCurrencies(std::vector<std::string> ids);
  Node& getBtnBack() const { return child("btn_back"); }
  /// The node of a currency, for example as the target of flying coins; null when that currency is not shown.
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

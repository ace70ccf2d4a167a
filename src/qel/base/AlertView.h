#pragma once

#include <functional>
#include <string>

#include "qel/base/View.h"

namespace qel {

class Node;
class QelPopupViewMediator;

enum class AlertResponse { kClose, kOK, kCancel };

struct AlertAnswer {
  AlertResponse response = AlertResponse::kClose;
};

/// A question or a message:
///
///   popup(kAlertView, {.content = text("SELL_SURE"), .sureBtn = true, .cancelBtn = true},
///         [this](const AlertAnswer& answer) { if (answer.response == AlertResponse::kOK) sell(); });
struct Alert {
  std::string title;
  // Shown as it is: marks such as <b> have no effect.
  std::string content;
  // When empty, "OK", or "Yes" for an alert that pays.
  std::string okText;
  std::string cancelText;
  bool sureBtn = false;
  bool cancelBtn = false;
  /// The text names a price, which OK pays. The OK button then never comes up under the finger that has just tapped.
  bool pays = false;
  /// Taps beside the alert don't close it.
  bool notMaskClose = false;
  /// The alert closes by itself after closeTime - 1 seconds; 0 never does.
  int closeTime = 0;
  /// A wording with marks, in place of `content`: "Sell <b>all</b>?"
  std::string markup;
  /// Adds what the question is about, below the text: a price, a row of goods.
  std::function<void(QelPopupViewMediator& alert, Node& content)> extraCreateUI;

  FIELDS(title, content, okText, cancelText, sureBtn, cancelBtn, notMaskClose, closeTime)
};

inline constexpr Popup<Alert, AlertAnswer> kAlertView{"alertView"};

}  // namespace qel

#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "qel/base/BaseWidget.h"
#include "qel/base/View.h"
#include "qel/base/ViewTransition.h"

namespace qel {

struct ViewInfo;

/// The rectangle a view gets, and how much of it a camera or a rounded corner covers.
struct ViewFrame : Rect {
  float left = 0, right = 0, top = 0;
  Rect safe() const { return {x + left, y, width - left - right, height - top}; }
};

/// What the view registry hands to the constructor of each mediator.
struct ViewContext {
  Client& client;
  Node& view;
  const ViewInfo& info;
};

/// Base of the mediators of full views, popups, scenes, and pages inside other views. The layout is loaded before the
/// constructor runs.
///
/// Order of life: constructor; onRegister; adjustLayout; enterWithData; then what views, popups and scenes add;
/// onRemove; destructor. From onRemove on none of its callbacks runs, while its nodes stay until the end of the frame.
///
/// enterWithData is public and not virtual: registration finds it by the view's key, with the key's data. Leave it out
/// when there is nothing to do.
class BaseViewMediator : public ScreenPart {
 public:
  explicit BaseViewMediator(const ViewContext& context);

  const std::string& getViewName() const;

  virtual void onRegister() {}
  virtual void adjustLayout(const ViewFrame& frame);
  virtual void onRemove() {}

  /// Shows a registered view as a page inside the node at `path`, in place of the page that was there. A page has
  /// onRegister, adjustLayout, setupView (or enterWithData) and refreshView, and none of a full view's launch. This
  /// screen keeps it: shown again, it comes back as it was, with refreshView alone.
  template <ViewKind kKind, class Data>
  BaseViewMediator& showPage(std::string_view path, const ViewKey<kKind, Data, None>& view,
                             std::type_identity_t<Data> data = {}) {
    return showPage(path, Route::to(view, std::move(data)));
  }
  BaseViewMediator& showPage(std::string_view path, const Route& route);
  /// The page that the slot shows, or null.
  BaseViewMediator* page(std::string_view path) const;
  /// Ends the pages of a slot, so that the next one is made anew.
  void removePages(std::string_view path);
  /// The screen that shows this page, or null.
  BaseViewMediator* host() const { return _host; }
  /// Called on a page by its host when what the page shows may have changed.
  virtual void refreshView() {}

  /// Scales a background so that it covers the whole screen, also where the safe area ends.
  void adaptBackground(Node* node, Vec2 anchor = {0.5f, 0.5f});

 private:
  friend class ViewNode;
  void endPages();
  /// Gives a page the size of the node in which it is shown.
  void fitSlot();

  const ViewInfo& _info;
  BaseViewMediator* _host = nullptr;
  // In the order in which they were first shown; their slots own them.
  std::vector<BaseViewMediator*> _pages;
};

}  // namespace qel

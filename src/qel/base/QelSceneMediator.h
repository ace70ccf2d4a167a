#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "qel/base/BaseViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"

namespace qel {

class PopupViewGroup;
class QelAreaViewMediator;

/// A view or popup that a scene was asked to open or to close, and that waits its turn.
struct ViewWish {
  enum class Kind { Switch, Push, Pop, Popup } kind;
  Route route;
  // Only for Pop: the view that leaves, and what the view below it gets.
  QelAreaViewMediator* leaving = nullptr;
  Payload result;
  // Only for Popup: called with its answer.
  std::function<void(const Payload&)> closed;
  PopupOptions options;
};

/// Base of scenes ("mainScene", "battleScene"): a stack of full views, each with its popups. Covering a view hides its
/// popups too, and uncovering it brings them back as they were.
///
/// The screen changes behind closed curtains. What is asked for meanwhile, popups as well, waits its turn and is shown
/// on the view that stands by then; what is asked for while the scene itself changes waits for the next one.
class QelSceneMediator : public BaseViewMediator {
 public:
  explicit QelSceneMediator(const ViewContext& context);
  ~QelSceneMediator() override;

  /// The scene is on the screen and still empty. By default shows `first`, if there is one.
  virtual void enterScene(const Route& first);
  virtual std::string getDefaultMusicId() const { return {}; }
  /// The last view has left the scene. A scene that must not stay empty pushes another one.
  virtual void onEmpty() {}
  void adjustLayout(const ViewFrame& frame) override;
  void onRemove() override;

  using BaseViewMediator::switchView;
  /// Shows the route's view in place of the top one. A route from data may name a popup, which is shown as such.
  void switchView(Route route);
  void pushView(Route route);
  /// Removes a view. If it was on top, the view below it gets `result`.
  void popView(QelAreaViewMediator& view, Payload result = {});
  /// Shows a popup above the top view, or above everything with PopupOptions::overAll. `closed` gets the answer.
  void showPopup(Route route, std::function<void(const Payload&)> closed = {}, const PopupOptions& options = {});

  std::size_t getViewStackSize() const { return _stack.size(); }
  /// From 1, the bottom; null beyond the top.
  QelAreaViewMediator* getViewAtIndex(std::size_t index) const;
  QelAreaViewMediator* topView() const { return getViewAtIndex(_stack.size()); }
  std::string getTopViewName() const;
  /// The popups of the view on top.
  PopupViewGroup& popups();
  /// No change of the screen is under way, and none waits.
  bool settled() const { return !_moving && !_leaving && _waiting.empty(); }

  /// The whole visible screen with its safe insets.
  ViewFrame getFullScreenFrame() const;
  /// The music of the top view, of the next one below that has any, or the scene's.
  std::string getCurrentMusicId() const;

 private:
  friend class Client;
  struct Entry;
  /// Another scene is about to replace this one: views that wait are dropped, popups go over to the next scene.
  void leave();
  /// Calls leave(), and returns what the next scene has to open.
  std::vector<ViewWish> takeWishes();
  void addWish(ViewWish wish);
  void open(ViewWish::Kind way, Route route);
  void carryOutNext();
  void openCurtains();
  void carryOut(const ViewWish& wish);
  void openPopup(const ViewWish& wish);
  void handleOpenError(const Route& route, const std::exception& error);
  void buildView(const Route& route);
  /// Shows the top view again after the one above it has gone.
  void uncover(const Payload& result);
  /// Ends the view at that index of the stack, with its popups.
  void drop(std::size_t place);
  void playMusic();

  std::vector<std::unique_ptr<Entry>> _stack;
  // The popups of a scene without any view; null until there is one.
  std::unique_ptr<PopupViewGroup> _popupsAlone;
  std::vector<ViewWish> _waiting;
  // A change of views is under way.
  bool _moving = false;
  // Another scene is about to replace this one.
  bool _leaving = false;
};

}  // namespace qel

#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "qel/base/BaseViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"

namespace qel {

class PopupViewGroup;
class QelAreaViewMediator;

/// Base of scenes ("mainScene", "battleScene"): a stack of full views, each with its popups. Covering a view hides its
/// popups too, and uncovering it brings them back as they were.
///
/// While curtains close and open, further requests to switch, push or leave wait for them.
class QelSceneMediator : public BaseViewMediator {
 public:
  explicit QelSceneMediator(const ViewContext& context);
  ~QelSceneMediator() override;

  /// The scene stands, with nothing in it. By default shows the view that it was switched to with, if any.
  virtual void enterScene(const Route& first);
  virtual std::string getDefaultMusicId() const { return {}; }
  /// The last view left: a scene that must not stay empty shows another one.
  virtual void onEmpty() {}

  void switchView(Route route);
  void pushView(Route route);
  void popView(QelAreaViewMediator& view, Payload result = {});
  using BaseViewMediator::popup;

  std::size_t getViewStackSize() const;
  /// From 1, the bottom; null beyond the top.
  QelAreaViewMediator* getViewAtIndex(std::size_t index) const;
  QelAreaViewMediator* topView() const;
  std::string getTopViewName() const;
  /// The popups of the view on top.
  PopupViewGroup& popups() const;

  /// The whole visible screen with its safe insets.
  ViewFrame getFullScreenFrame() const;

 private:
  friend class Client;
  struct Entry;
  struct Pending;
  void show(Route route, bool replace);
  void next();
  void playMusic();

  std::vector<std::unique_ptr<Entry>> _stack;
  std::vector<Pending> _pending;
  bool _moving = false;
};

}  // namespace qel

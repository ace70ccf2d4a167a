#pragma once

#include "qel/base/BaseViewMediator.h"
#include "timesharding/Task.h"

namespace qel {

/// Base of full-screen views. Written like a popup (see QelPopupViewMediator), with these hooks after enterWithData:
/// preloading, setupUIViewHierarchy, didFinishLaunching, and willBeCovered and resumeWithData for every view pushed
/// above it. Music follows the view by itself, and a child named "backgroundBG" covers the screen.
class QelAreaViewMediator : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;

  /// Leaves the view; the one below gets `result`. After the last one the scene shows its home.
  void dismiss(Payload result = {});
  /// The back button and the Back key. A home has nowhere to go back to, and leaves full screen instead.
  virtual void onBack() { dismiss(); }

  void adjustLayout(const ViewFrame& frame) override;

  /// The scenery behind a view whose layout has no "backgroundBG"; empty for none.
  virtual std::string getBackdrop() const { return "school"; }

  /// What has to be loaded before the view can be built, while the curtains are closed; null for nothing.
  virtual std::unique_ptr<Task> buildUIAssetsPreloadTask() { return nullptr; }
  /// Builds what the layout does not hold, once.
  virtual void setupUIViewHierarchy() {}
  /// The view is on the screen, and the player can use it.
  virtual void didFinishLaunching() {}
  /// Another view is about to be pushed above this one.
  virtual void willBeCovered() {}
  /// The view above this one is gone. `result` is what that view was dismissed with.
  virtual void resumeWithData(const Payload& /*result*/) {}

  /// The parameters of a link that opens the view as it is now: whom it shows, and which page. After a fight the way
  /// back leads there.
  virtual Value linkParameters() const { return Value::map(); }
  /// Whether such a link brings back all that the player sees now, so that a fight may interrupt him here.
  virtual bool canComeBack() const { return !linkParameters().empty(); }

  /// The music of this view; empty for that of the view below, or of the scene.
  virtual std::string getMusicId() const;

 private:
  friend class QelSceneMediator;
  void launch(std::function<void()> ready);
  void addBackdrop();
  std::unique_ptr<Task> _preload;
};

}  // namespace qel

/*
 * Checks how views, popups, pages, scenes, curtains and tips follow each other in a running
 * Client. The Navigation fixture starts the Client on a ManualClock with a network peer that gives
 * empty answers, and registers small views that write what happens to them into the global
 * g_events. A test asks the scene for a change, calls run() to move frames and clock on together,
 * and then reads g_events, the view stack, the popups or the stage. Changes take time, so the
 * length of a run() is often part of what is tested.
 */
#include <gtest/gtest.h>

#include <future>

#include "common/Clock.h"
#include "common/Worker.h"
#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/net/LocalNetwork.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/base/Client.h"
#include "qel/base/Curtains.h"
#include "qel/base/GuideTargets.h"
#include "qel/base/LoadingView.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ScreenLayers.h"
#include "qel/base/ToastManager.h"
#include "qel/base/ViewNode.h"
#include "qel/base/ViewRegistry.h"
#include "support/Tables.h"
#include "timesharding/TaskBuilder.h"

namespace qel {
namespace {

// Answers a request at once, inside the call, with an empty HttpAnswer. A channel that is offered
// is dropped, since nothing keeps the pointer.
struct NoServer : NetworkPeer {
  void answer(const HttpRequest&, std::function<void(const HttpAnswer&)> answered) override { answered({}); }
  void accept(std::unique_ptr<Channel>) override {}
};

// What has happened to the views, in order, such as "question: remove".
std::vector<std::string> g_events;

struct Named {
  std::string name = "?";
  FIELDS(name)
};
struct Chosen {
  // This default is also what the opener gets when a popup closes without an answer.
  int number = -1;
};

constexpr View<Named> kRoom{"room"};
constexpr View<Named> kHall{"hall"};
constexpr Popup<Named, Chosen> kQuestion{"question"};
constexpr InnerView<Named> kPage{"page"};
constexpr View<Named> kGallery{"gallery"};

class Room : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void onRegister() override { tell("register"); }
  // Runs before enterWithData(), so at the first layout the "slot" node doesn't exist yet. The
  // call to the base class must stay: it passes a new size on to the pages.
  void adjustLayout(const ViewFrame& frame) override {
    tell("layout");
    QelAreaViewMediator::adjustLayout(frame);
  }
  void enterWithData(const Named& data) {
    name = data.name;
    tell("enter " + name);
    view().add(std::make_unique<Node>()).setName("slot").setSize({100, 50});
  }
  void setupUIViewHierarchy() override { tell("build"); }
  void didFinishLaunching() override { tell("launched"); }
  void willBeCovered() override { tell("covered"); }
  void resumeWithData(const Payload& result) override { tell("resume " + result.as<Named>().name); }
  // Writes the event first and then calls the hook, so a test can try to open something from
  // inside the removal.
  void onRemove() override {
    tell("remove");
    if (whenRemoved) whenRemoved();
  }
  // A view lives on after onRemove(). One that is dismissed with a result is destroyed after the
  // view below has resumed with it.
  ~Room() override { tell("gone"); }
  std::string name;
  std::function<void()> whenRemoved;

 private:
  // Takes the name from the registration and not from the class, so room, hall and gallery can be
  // told apart though they share this code.
  void tell(const std::string& what) { g_events.push_back(getViewName() + ": " + what); }
};

class Gallery : public Room {
 public:
  using Room::Room;
  // Fails on purpose, so that the view has to open without its pictures.
  std::unique_ptr<Task> buildUIAssetsPreloadTask() override {
    return std::make_unique<CustomTask>([](Task& task) {
      task.reportError("no such picture", TaskErrorLevel::Serious);
      return false;
    });
  }
};

class Question : public AnsweringPopup<Chosen> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const Named& data) {
    name = data.name;
    // Closes the popup while it is still being opened, before popup() has returned to its caller.
    if (name == "nothing") close({0});
  }
  void resumeWithData(const Payload&) override { g_events.push_back("question: resume"); }
  void onRemove() override { g_events.push_back("question: remove"); }
  std::string name;
};

class Page : public BaseViewMediator {
 public:
  using BaseViewMediator::BaseViewMediator;
  void setupView(const Named& data) { g_events.push_back("page: setup " + data.name); }
  void refreshView() override { g_events.push_back("page: refresh"); }
  void onRemove() override { g_events.push_back("page: remove"); }
};

class Navigation : public testing::Test {
 protected:
  // g_events outlives a test, so it is emptied before the client can write to it. The client calls
  // registerViews() by way of .features, again after a reboot.
  Navigation() : network(noServer) {
    g_events.clear();
    client = std::make_unique<Client>(Client::Setup{.clock = clock,
                                                    .network = network,
                                                    .config = &testConfig(),
                                                    .strings = &testStrings(),
                                                    .features = [this](Client& client) { registerViews(client); },
                                                    .startScene = "mainScene"});
    client->start();
  }

  void registerViews(Client& client) {
    // Counts how often the game has been set up: 1 after the constructor, 2 after one reboot.
    ++games;
    client.views().add<Room>(kRoom, "");
    client.views().add<Room>(kHall, "");
    client.views().add<Gallery>(kGallery, "");
    client.views().add<Question>(kQuestion, "");
    client.views().add<Page>(kPage, "");
  }

  // Moves the clock and the client by the same 1/30 second, so that what reads the clock agrees
  // with what counts frames. The default is about 45 frames, and even a tiny positive time gives
  // one.
  void run(float seconds = 1.5f) {
    for (float time = 0; time < seconds; time += 1 / 30.f) {
      clock.advance(1 / 30.0);
      client->step(1 / 30.f);
    }
  }
  QelSceneMediator& scene() { return client->scene(); }
  // Needs an open popup on the current view. The cast holds because kQuestion is the one popup
  // that the fixture registers.
  Question& question() { return static_cast<Question&>(*scene().popups().top()); }
  // Pushes rather than switches, so each call makes the stack one view higher. The run() gives the
  // change time to end.
  void enter(const View<Named>& view, std::string name = "a") {
    scene().pushView(Route::to(view, {std::move(name)}));
    run();
  }

  NoServer noServer;
  LocalNetwork network;
  ManualClock clock;
  int games = 0;
  // Declared last, so it is destroyed first, while the clock, the network and its peer still
  // exist.
  std::unique_ptr<Client> client;
};

TEST_F(Navigation, CallsTheFunctionsOfAViewInOrder) {
  enter(kRoom, "cosy");
  EXPECT_EQ(g_events, (std::vector<std::string>{"room: register", "room: layout", "room: enter cosy", "room: build",
                                                "room: launched"}));
  g_events.clear();
  enter(kHall);
  // The room below resumes with this result after the hall's removal and before its destruction.
  scene().topView()->dismiss(Payload::of(Named{"a present"}));
  run();
  EXPECT_EQ(g_events,
            (std::vector<std::string>{"room: covered", "hall: register", "hall: layout", "hall: enter a", "hall: build",
                                      "hall: launched", "hall: remove", "room: resume a present", "hall: gone"}));
  g_events.clear();
  scene().switchView(Route::to(kHall));
  run();
  // The old view is removed before the new one registers, and it leaves no entry in the stack.
  EXPECT_EQ(g_events.front(), "room: remove");
  EXPECT_EQ(scene().getViewStackSize(), 1u);
}

// The three pushes come without a frame between them. None may be lost or overtake another, so
// "third" ends on top of a stack of 3.
TEST_F(Navigation, ViewsAskedForWhileTheCurtainsMoveWaitTheirTurn) {
  scene().pushView(Route::to(kRoom, {"first"}));
  scene().pushView(Route::to(kHall, {"second"}));
  scene().pushView(Route::to(kRoom, {"third"}));
  run(4);
  EXPECT_EQ(scene().getViewStackSize(), 3u);
  EXPECT_EQ(static_cast<Room*>(scene().topView())->name, "third");
  auto* top = scene().topView();
  top->dismiss();
  // The second tap of an impatient player on the back button.
  top->dismiss();
  run(4);
  // Two dismissals of the same view take one view off, from 3 to 2, and not the view below as
  // well.
  EXPECT_EQ(scene().getViewStackSize(), 2u);
  EXPECT_FALSE(client->curtains().visible());
  // The stack holds first and second here. The push is asked for before the dismissal, yet
  // "second" must go: first and next remain, which makes 2.
  top = scene().topView();
  scene().pushView(Route::to(kRoom, {"next"}));
  // Another finger taps the back button of the old view.
  top->dismiss();
  run(4);
  EXPECT_EQ(static_cast<Room*>(scene().topView())->name, "next");
  EXPECT_EQ(scene().getViewStackSize(), 2u) << "a view that was left doesn't come back";
  EXPECT_FALSE(client->curtains().visible());
}

TEST_F(Navigation, PopupsFollowTheSizeOfTheWindow) {
  enter(kRoom);
  const auto resize = [&](float height) { client->stage().resize({1136, height}, {0, 0, 1136, height}); };
  const auto place = [&] { return ViewNode::of(question()).worldBounds(); };
  scene().topView()->popup(kQuestion, {"still there?"});
  run(0.1f);
  // The window changes while the popup is still moving in.
  resize(852);
  run();
  // The popup must fill the new window from its corner, however far its entrance had got when the
  // size changed.
  EXPECT_EQ(place(), (Rect{0, 0, 1136, 852}));
  resize(640);
  run(0.1f);
  EXPECT_EQ(place(), (Rect{0, 0, 1136, 640}));
}

// Each case starts with two more rooms, so that a dismissal finds a room below. The popup is asked
// for right after the change, before a frame has run, and must open once, on the view that
// results.
TEST_F(Navigation, PopupsAskedForDuringAChangeAppearOnTheNewView) {
  const struct {
    const char* how;
    std::function<void()> change;
    const char* view;
  } cases[] = {
      {"switch", [&] { scene().switchView(Route::to(kHall)); }, "hall"},
      {"push", [&] { scene().pushView(Route::to(kHall)); }, "hall"},
      {"dismiss", [&] { scene().topView()->dismiss(); }, "room"},
      {"scene", [&] { client->switchScene("mainScene", Route::to(kHall)); }, "hall"},
      {"scene, then a view", [&] { client->switchScene("mainScene"), scene().pushView(Route::to(kGallery)); },
       "gallery"},
  };
  for (const auto& c : cases) {
    enter(kRoom);
    enter(kRoom);
    int answer = 0;
    c.change();
    // Goes through the ToastManager and not through the view on top, which may be about to leave
    // and would take its own popups with it.
    client->get<ToastManager>().popup(kQuestion, {c.how}, [&](const Chosen& chosen) { answer = chosen.number; });
    run(3);
    EXPECT_EQ(scene().getTopViewName(), c.view) << c.how;
    ASSERT_EQ(scene().popups().getViewCount(), 1u) << c.how;
    EXPECT_TRUE(question().view().shown()) << c.how;
    EXPECT_EQ(question().name, c.how);
    // The callback runs inside close(), so the answer is there without another frame. The run()
    // afterwards lets the popup go before the next case.
    question().close({5});
    EXPECT_EQ(answer, 5) << c.how;
    run();
  }
}

TEST_F(Navigation, AViewThatEndsWithItsSceneCanOpenNothing) {
  enter(kRoom);
  // The hook runs while the old scene is taken down. Both requests must be dropped, or the new
  // scene would hold a second view or a popup. The new room has no hook.
  static_cast<Room*>(scene().topView())->whenRemoved = [&] {
    scene().pushView(Route::to(kHall));
    client->get<ToastManager>().popup(kQuestion);
  };
  client->switchScene("mainScene", Route::to(kRoom));
  run(3);
  EXPECT_EQ(scene().getTopViewName(), "room");
  EXPECT_EQ(scene().getViewStackSize(), 1u);
  EXPECT_EQ(scene().popups().getViewCount(), 0u);
}

// A Serious error in the preload must lead neither to a second build nor to a view that doesn't
// launch.
TEST_F(Navigation, BuildsAViewOnceAlsoWhenItsPicturesAreMissing) {
  enter(kGallery);
  EXPECT_EQ(std::ranges::count(g_events, "gallery: build"), 1);
  EXPECT_EQ(g_events.back(), "gallery: launched");
}

TEST_F(Navigation, OnlyTheTopPopupShowsAndItsAnswerGoesToItsOpener) {
  enter(kRoom);
  PopupViewGroup& popups = scene().popups();
  std::vector<int> answers;
  for (int i = 0; i < 3; ++i)
    scene().topView()->popup(kQuestion, {std::to_string(i)},
                             [&](const Chosen& chosen) { answers.push_back(chosen.number); });
  run();
  ASSERT_EQ(popups.getViewCount(), 3u);
  // Indexes count from 1 at the bottom, and -1 is the top. Of three popups, 1 and 2 are therefore
  // the covered ones.
  const auto shown = [&](int index) { return ViewNode::of(*popups.getViewAtIndex(index)).visible(); };
  EXPECT_FALSE(shown(1) || shown(2));
  EXPECT_TRUE(shown(-1));

  // Closes the popup in the middle. Its opener gets 7, and the one on top stays as it is.
  static_cast<Question*>(popups.getViewAtIndex(2))->close({7});
  EXPECT_TRUE(shown(-1));
  // A tap beside the popup closes it without an answer.
  client->stage().touch({0, Touch::Phase::Began, {5, 5}});
  client->stage().touch({0, Touch::Phase::Ended, {5, 5}});
  run();
  // 7 comes from the middle popup and -1 from the default of Chosen. One popup remains, so index 1
  // is now the top and visible.
  EXPECT_EQ(answers, (std::vector<int>{7, -1}));
  EXPECT_EQ(popups.getViewCount(), 1u);
  EXPECT_TRUE(shown(1));

  // The view that opened the popup is gone, so nobody gets the answer.
  scene().switchView(Route::to(kHall));
  run();
  EXPECT_EQ(answers.size(), 2u);
}

TEST_F(Navigation, HastyTapsDoNotCloseANewPopup) {
  enter(kRoom);
  const auto open = [&] { scene().topView()->popup(kQuestion, {"there is more"}); };
  const auto tapBeside = [&] {
    for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended}) client->stage().touch({0, phase, {5, 5}});
  };
  tapBeside();
  open();
  // Nine taps, 0.3 seconds apart, leave the popup open for 2.7 seconds. The tap after a pause of
  // 0.6 seconds closes it, and the count drops without another frame.
  for (int tap = 0; tap < 9; ++tap) run(0.3f), tapBeside();
  EXPECT_EQ(scene().popups().getViewCount(), 1u);
  run(0.6f);
  tapBeside();
  EXPECT_EQ(scene().popups().getViewCount(), 0u);
  run();
  open();
  run(0.6f);
  client->stage().key(Key::Back);
  EXPECT_EQ(scene().popups().getViewCount(), 0u) << "the Back key closes it at once";
}

TEST_F(Navigation, APopupThatClosesWhileItIsOpenedIsNeverSeen) {
  enter(kRoom);
  int answer = -1;
  PopupViewGroup& popups = scene().popups();
  // Announces that a result comes next. The popup "nothing" opens and closes in between and must
  // not use this up: the longer protection is for "you have won".
  popups.expectResult();
  scene().topView()->popup(kQuestion, {"nothing"}, [&](const Chosen& chosen) { answer = chosen.number; });
  // The popup has been opened, answered and removed inside popup(), without a frame.
  EXPECT_EQ(answer, 0);
  EXPECT_EQ(std::ranges::count(g_events, "question: remove"), 1);
  EXPECT_FALSE(client->stage().isProtectedAt({568, 320})) << "the screen below still takes taps";
  scene().topView()->popup(kQuestion, {"you have won"});
  run(kGlance + 0.2f);
  EXPECT_TRUE(client->stage().isProtectedAt({568, 320})) << "the result of the fight is protected for longer";
}

/// A reward popup may follow a moment after the popup that asked for it. If the screen became bright in between, it
/// would flash.
TEST_F(Navigation, TheMaskBehindAPopupStaysForAMomentAfterItCloses) {
  enter(kRoom);
  const auto ask = [this](const char* name) { scene().topView()->popup(kQuestion, {name}); };
  ask("take it?");
  run();
  // Looked up from the popup's parent and read after the popup has closed, so the mask must not
  // belong to a single popup.
  const Node& dark = *ViewNode::of(question()).parent()->find("mask");
  question().close({1});
  // A quarter of a second after the close the mask is still dark. The next run() goes on to
  // kGlance in total, and by then it must be hidden.
  run(0.25f);
  EXPECT_TRUE(dark.visible() && dark.opacity() > 180);
  run(kGlance - 0.25f);
  EXPECT_FALSE(dark.visible()) << "the screen takes taps again";
  ask("nothing");
  EXPECT_FALSE(dark.visible()) << "this popup was never seen";
}

TEST_F(Navigation, APopupThatIsStillClosingEndsWithItsView) {
  enter(kRoom);
  scene().topView()->popup(kQuestion, {"bye"});
  run();
  // The curtains are already shut when the popup starts to close and the view is switched, with no
  // frame between those two calls. Both ways to end the popup then meet, and onRemove() must still
  // run once.
  client->curtains().close([] {});
  run();
  question().close({1});
  scene().switchView(Route::to(kHall));
  run();
  EXPECT_EQ(std::ranges::count(g_events, "question: remove"), 1);
}

/// A list that went on gliding would ask for rows of an activity that has ended.
TEST_F(Navigation, ListsOfAViewThatLeavesStandStill) {
  enter(kRoom);
  enter(kHall);
  scene().topView()->popup(kQuestion, {"sure?"});
  run();
  // Puts a gliding list into the view, makes sure that it moves, lets the view leave and returns
  // how many scroll events came after that. 0 means that the list stood still from the moment of
  // leaving.
  const auto framesAfter = [this](BaseViewMediator& view, const std::function<void()>& leave) {
    int frames = 0;
    auto& list = view.view().make<ScrollView>();
    list.setSize({100, 100});
    list.setContentSize({100, 10'000});
    // The handler refers to the local `frames`, so no scroll event may come after this function
    // has returned.
    list.keep(list.scrolled().connect([&frames] { ++frames; }));
    list.scrollTo({0, 9'000}, true);
    run(0.1f);
    // Reads the count and sets it to 0 in one step, so events from before leave() don't count.
    EXPECT_GT(std::exchange(frames, 0), 0);
    leave();
    run();
    return frames;
  };
  EXPECT_EQ(framesAfter(question(), [this] { question().close({1}); }), 0);
  scene().topView()->popup(kQuestion, {"sure?"});
  run();
  EXPECT_EQ(framesAfter(question(), [this] { scene().topView()->dismiss(); }), 0) << "a popup leaves with its view";
  enter(kHall);
  EXPECT_EQ(framesAfter(*scene().topView(), [this] { scene().topView()->dismiss(); }), 0);
  // Turns the wheel 0.1 seconds into the change, while the old view is on its way out.
  const auto switchView = [this] {
    scene().switchView(Route::to(kHall));
    run(0.1f);
    client->stage().wheel({10, 10}, {0, -3});
  };
  EXPECT_EQ(framesAfter(*scene().topView(), switchView), 0) << "the wheel may still turn";
  EXPECT_EQ(framesAfter(*scene().topView(), [this] { client->switchScene("mainScene"); }), 0);
}

/// The button that has closed it, for example, comes up again.
TEST_F(Navigation, WhatIsNoListMovesOnWhileAPopupLeaves) {
  enter(kRoom);
  scene().topView()->popup(kQuestion, {"sure?"});
  run();
  Node& sheet = question().view().make<Node>();
  // Moves by 100 in one second. A steady movement has come to about 10 after 0.1 seconds, so more
  // than 5 shows that it wasn't stopped.
  sheet.run(moveTo(1, {100, 0}));
  question().close({1});
  run(0.1f);
  EXPECT_GT(sheet.position().x, 5);
}

TEST_F(Navigation, AViewPushedOverAPopupHidesItAndBringsItBack) {
  enter(kRoom);
  scene().topView()->popup(kQuestion, {"sure?"});
  run();
  // Kept to prove that the same object comes back. While the hall is on top, popups() is empty and
  // can't be used to find it.
  QelPopupViewMediator* popup = scene().popups().top();
  enter(kHall);
  EXPECT_FALSE(popup->view().shown());
  EXPECT_EQ(scene().popups().getViewCount(), 0u);
  scene().topView()->dismiss();
  run();
  EXPECT_EQ(scene().popups().top(), popup);
  EXPECT_TRUE(popup->view().shown());
  EXPECT_EQ(std::ranges::count(g_events, "question: resume"), 1);
}

TEST_F(Navigation, PicturesOfPopupsAreFreedThoughTheScreenBelowStays) {
  clock.advance(600);
  enter(kRoom);
  const auto openAndClose = [this] {
    scene().topView()->popup(kQuestion, {"this one?"});
    run();
    question().close({0});
    run();
  };
  // A weak pointer, so the test itself doesn't keep the picture alive.
  const std::weak_ptr<Texture> seen = Pictures::icon("IM_Cocoa2", 34).texture;
  for (int i = 0; i < 9; ++i) openAndClose();
  EXPECT_FALSE(seen.expired()) << "a popup that opens again needs no new pictures";
  for (int visits = 0; visits < 3; ++visits) {
    enter(kHall);
    Pictures::icon("IM_Cocoa2", 34);
    openAndClose();
    scene().topView()->dismiss();
    run();
  }
  EXPECT_FALSE(seen.expired()) << "also in a screen that is opened again and again";
  // The clock jumps by 600 seconds without frames, twice, and a popup opens after each jump. The
  // room stays on the stack, so freeing must not wait until a view is left.
  for (int i = 0; i < 2; ++i) clock.advance(600), openAndClose();
  EXPECT_TRUE(seen.expired());
}

TEST_F(Navigation, APopupThatClosesUnseenDoesNotProtectTheScreenAboveIt) {
  enter(kRoom);
  scene().topView()->popup(kQuestion, {"still waiting for an answer"});
  run();
  // Taken before the hall opens, since question() looks among the popups of the view on top.
  Question& popup = question();
  enter(kHall);
  popup.close({1});
  EXPECT_FALSE(client->stage().isProtectedAt({568, 320}));
  EXPECT_EQ(std::ranges::count(g_events, "question: remove"), 1);
}

TEST_F(Navigation, AViewKeepsItsPages) {
  enter(kRoom);
  g_events.clear();
  auto& room = *scene().topView();
  BaseViewMediator& page = room.showPage("slot", kPage, {"one"});
  EXPECT_EQ(page.host(), &room);
  // A second showPage() for the same slot returns the page that is there. Both calls together give
  // one setup and one refresh, so "two" doesn't reach setupView().
  EXPECT_EQ(&room.showPage("slot", kPage, {"two"}), &page);
  EXPECT_EQ(room.page("slot"), &page);
  room.child("slot").setSize({200, 80});
  room.adjustLayout(scene().getFullScreenFrame());
  EXPECT_EQ(page.view().size(), (Size{200, 80})) << "as when the window grows";
  // The room recorded the layout above. Left in, it would be entry 2, where the page's removal is
  // expected. That entry also shows that a page is removed before its room.
  std::erase(g_events, "room: layout");
  room.dismiss();
  scene().pushView(Route::to(kHall));
  run();
  EXPECT_EQ(g_events[0], "page: setup one");
  EXPECT_EQ(g_events[1], "page: refresh");
  EXPECT_EQ(g_events[2], "page: remove");
}

TEST_F(Navigation, FollowsLinks) {
  enter(kRoom);
  // Parameters may follow the view's name after & or, as below, after ?, and blanks around a link
  // don't matter. Parameters can also come as a second argument.
  EXPECT_TRUE(scene().openLink("view://hall&viewType=push&name=Ada"));
  run();
  EXPECT_EQ(static_cast<Room*>(scene().topView())->name, "Ada");
  EXPECT_TRUE(scene().openLink(" view://question?viewType=popup ", Value::map({{"name", "extra"}})));
  EXPECT_EQ(static_cast<Question*>(scene().popups().top())->name, "extra");
  // In turn: no viewType, an unknown view, another scheme, a capital letter in the scheme, and an
  // empty link.
  for (const char* dead :
       {"view://hall", "view://nowhere&viewType=push", "http://hall", "View://hall&viewType=push", ""})
    EXPECT_FALSE(scene().openLink(dead)) << dead;
}

TEST(Links, ReadTheirParameters) {
  struct Case {
    const char* link;
    const char* view;
    Value parameters;
  };
  // 400 nines exceed the largest double, about 1.8e308, so the value has to stay text.
  const std::string endless = "view://a&x=" + std::string(400, '9');
  // Plain numbers are converted: 03 becomes 3 and 2.50 becomes 2.5, but "-2", "1." and "1e5" stay
  // text. A doubled & becomes part of the next key. An empty value leaves no parameters, not even
  // the later b=2. A value may contain =. The # ends the view's name, and the parameters after it
  // are lost.
  const Case cases[] = {
      {endless.c_str(), "a", Value::map({{"x", std::string(400, '9')}})},
      {"view://StrengthenView&viewType=push&tabType=03", "StrengthenView",
       Value::map({{"viewType", "push"}, {"tabType", 3}})},
      {"view://a&x=2.50&y=-2&z=1.&w=1e5", "a", Value::map({{"x", 2.5}, {"y", "-2"}, {"z", "1."}, {"w", "1e5"}})},
      {"view://a&a=1&&b=2", "a", Value::map({{"a", 1}, {"&b", 2}})},
      {"view://a&a=&b=2", "a", Value::map()},
      {"view://a&a=b=c", "a", Value::map({{"a", "b=c"}})},
      {"view://team_battle-2#x&viewType=push", "team_battle-2", Value::map()},
  };
  for (const Case& c : cases) {
    const auto route = Route::fromLink(c.link);
    ASSERT_TRUE(route) << c.link;
    EXPECT_EQ(route->view, c.view);
    EXPECT_TRUE(route->payload.link() == c.parameters) << c.link;
  }
  for (const char* no : {"view://", "view:/a", "", "  "}) EXPECT_FALSE(Route::fromLink(no)) << no;
}

TEST_F(Navigation, RebootsFromInsideACallback) {
  enter(kRoom);
  // reboot() is called while close() is still at work in the popup, so the views must not be
  // destroyed before that call has returned.
  scene().topView()->popup(kQuestion, {"again?"}, [this](const Chosen&) { client->reboot(); });
  run();
  question().close({1});
  run();
  EXPECT_EQ(games, 2);
  EXPECT_EQ(scene().getViewStackSize(), 0u);
  EXPECT_EQ(g_events.back(), "room: gone");
  enter(kHall);
  EXPECT_EQ(scene().getTopViewName(), "hall");
}

TEST_F(Navigation, ARebootCancelsAChangeOfScenesAtAnyMoment) {
  // The curtains have closed after eight frames.
  for (int frames = 0; frames < 12; ++frames) {
    client->switchScene("mainScene", Route::to(kHall));
    for (int i = 0; i < frames; ++i) client->step(1 / 30.f);
    client->reboot();
    run();
    // One setup by the constructor and one for each round so far: 2 when frames is 0, 13 when it
    // is 11.
    EXPECT_EQ(games, frames + 2);
    EXPECT_EQ(scene().getViewStackSize(), 0u) << "after " << frames << " frames";
  }
}

TEST_F(Navigation, LoadingRunsItsPartsInTurnAndThenCallsOnCompleted) {
  std::vector<std::string> done;
  Task* slow = nullptr;
  // Returns no task, which means that the part is done when the function returns.
  const auto quick = [&] {
    done.push_back("quick");
    return std::unique_ptr<Task>();
  };
  // This task doesn't finish by itself. The loading owns it, and `slow` just lets the test move it
  // on, so the pointer must not be used after finish().
  const auto waiting = [&] {
    auto task = std::make_unique<CustomTask>([](Task&) { return false; });
    slow = task.get();
    return std::unique_ptr<Task>(std::move(task));
  };
  scene().switchView(kLoadingView, {.loadingTask = {{0.5, quick}, {0.25, waiting}, {0.25, quick}},
                                    .onCompleted = [&] { done.push_back("completed"); }});
  run();
  // The third part is quick too but hasn't been called: a part starts when the one before it is
  // done.
  EXPECT_EQ(done, (std::vector<std::string>{"quick"}));
  slow->reportProgress(0.5);
  run(0.1f);
  // The first part counts 0.5 and half of the second 0.125. That is 62.5 percent, shown as 62.
  EXPECT_EQ(scene().topView()->view().child<Label>("main.percent").text(), "62%");
  slow->finish();
  run();
  EXPECT_EQ(done, (std::vector<std::string>{"quick", "quick", "completed"}));
}

TEST_F(Navigation, CurtainsWaitForPicturesToBePaintedButNotForEver) {
  enter(kRoom);
  client->stage().setWatched(true);
  for (const char* scenery : {"place:louding/home", "place:Bar/home"}) {
    const bool isPainted = scenery == std::string_view("place:Bar/home");
    std::promise<void> resumed;
    // Holds the worker up until `resumed` is set, so the scenery asked for next can't be painted
    // yet.
    Worker::runFirst([pause = resumed.get_future().share()] { pause.wait(); });
    Pictures::prepare(scenery);
    client->curtains().close([this] { client->curtains().open(); });
    run(2);
    EXPECT_TRUE(client->stage().isCovered()) << scenery;
    if (isPainted) {
      resumed.set_value();
      Worker::finish();
    }
    // Once the scenery is painted, 0.2 seconds are enough to open. If it isn't, the curtains are
    // still closed after 2 seconds but open by 4.
    run(isPainted ? 0.2f : 2);
    EXPECT_FALSE(client->stage().isCovered()) << scenery;
    // Otherwise Worker::finish() would wait for ever for the job that waits for this promise.
    if (!isPainted) resumed.set_value();
    Worker::finish();
    run();
  }
}

TEST_F(Navigation, TipsFollowEachOtherAndDontRepeatThemselves) {
  ToastManager& toasts = client->get<ToastManager>();
  toasts.showTip("one");
  toasts.showTip("two");
  toasts.showTip("one");
  // Still playing after 2.2 seconds, because "two" follows "one". Silent after 4.4, because the
  // repeated "one" is not played again.
  run(2.2f);
  EXPECT_TRUE(toasts.isPlaying());
  run(2.2f);
  EXPECT_FALSE(toasts.isPlaying());
}

TEST_F(Navigation, ATapRemovesOnlyTheTipThatIsShown) {
  enter(kRoom);
  ToastManager& toasts = client->get<ToastManager>();
  toasts.showTip("one");
  toasts.showTip("two");
  // The first tap removes "one", and "two" takes its place. The second tap leaves nothing to play.
  for (const bool another : {true, false}) {
    run(0.5f);
    for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended}) client->stage().touch({0, phase, {5, 5}});
    run(0.5f);
    EXPECT_EQ(toasts.isPlaying(), another);
  }
}

TEST_F(Navigation, ATipMovesAsideForAPopupThatOpens) {
  enter(kRoom);
  client->get<ToastManager>().showTip("They left their luggage.", 5);
  run(0.5f);
  Node& notice = screenLayer(*client, ScreenLayer::Toast).children().front()->child("tip");
  const Rect before = notice.worldBounds();
  scene().topView()->popup(kQuestion, {"what now?"});
  Label& words = question().view().make<Label>("Which way now?");
  // The words go exactly where the tip was, so they overlap unless the tip moves. The popup fills
  // the window from its corner, so a place in the window also serves as a place in the popup.
  words.setAnchor({0.5f, 0.5f}).setPosition(before.center());
  run(1);
  EXPECT_FALSE(notice.worldBounds().meets(words.worldBounds())) << "the tip still covers the text";
}

TEST_F(Navigation, ATipMovesAsideForTheScreenBelowAPopupThatCloses) {
  enter(kRoom);
  Label& title = scene().topView()->view().make<Label>("The second room on the left");
  scene().topView()->popup(kQuestion, {"what now?"});
  run(1);
  client->get<ToastManager>().showTip("They left their luggage.", 5);
  run(0.5f);
  Node& notice = screenLayer(*client, ScreenLayer::Toast).children().front()->child("tip");
  // The title lies under both the popup and the tip. It starts to matter when the popup closes,
  // and the tip must then make way a second time.
  title.setAnchor({0.5f, 0.5f}).setPosition(notice.worldBounds().center());
  question().close({1});
  run(1);
  EXPECT_FALSE(notice.worldBounds().meets(title.worldBounds())) << "the tip covers the title";
}

TEST_F(Navigation, TutorialsFindAndPressWhatIsOnTheScreen) {
  enter(kRoom);
  GuideTargets& targets = client->guideTargets();
  int pressed = 0;
  auto* room = scene().topView();
  room->onTap("slot", [&] { ++pressed; });
  // Gives the node "slot" the name by which a tutorial finds it. press() then runs the handler of
  // onTap() at once, but refuses while another view covers the room.
  room->setClickEnv("room.slot", "slot");
  EXPECT_TRUE(targets.press("room.slot"));
  EXPECT_EQ(pressed, 1);
  enter(kHall);
  EXPECT_FALSE(targets.press("room.slot"));
  scene().switchView(Route::to(kHall));
  run();
  EXPECT_EQ(targets.find("room.slot"), nullptr);
}

}  // namespace
}  // namespace qel

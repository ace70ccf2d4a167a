/*
 * Gives the story director named checks and steps, so that a lesson can ask about the player and
 * the war and can steer the hall. A step looks for the hall's mediator in the view stack at the
 * moment it runs, not when it is registered. If there is no hall, the step does nothing to the
 * screen and still calls done(), so the lesson goes on. The steps that open a popup call done()
 * only when the popup answers.
 */
#include "qel/gameplay/campwar/view/CampWarLesson.h"

#include <functional>
#include <utility>

#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/campwar/model/CampWarGame.h"
#include "qel/gameplay/campwar/view/CampWarHallWidget.h"
#include "qel/gameplay/campwar/view/CampWarSingleMainMediator.h"
#include "qel/gameplay/campwar/view/CampWarViews.h"
#include "qel/gameplay/campwar/view/map/CampWarCamera.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/develop/model/Player.h"
#include "story/StoryContext.h"
#include "story/StoryDirector.h"

namespace qel {

void addCampWarLesson(Client& client) {
  auto& director = client.get<StoryDirector>();
  // The lesson asks for the player's camp, because each camp's own leader does the talking.
  director.setCheck("getGroupId", [&client](StoryContext&, const Value& wanted) {
    return client.world().get<Player>().getGroupId() == wanted.view();
  });
  director.setCheck("mayRaiseBox", [&client](StoryContext&, const Value& wanted) {
    return client.world().get<CampWarGame>().mayRaiseBase() == wanted.boolean(true);
  });
  // The hall, also while a screen to which the lesson has led still covers it.
  const auto screen = [&client] {
    CampWarSingleMainMediator* hall = nullptr;
    // Views are tried from the highest index down to 1, and the first hall found ends the search.
    // Without a scene the count starts at 0, so the result stays null.
    for (std::size_t i = client.hasScene() ? client.scene().getViewStackSize() : 0; i > 0 && !hall; --i)
      hall = dynamic_cast<CampWarSingleMainMediator*>(client.scene().getViewAtIndex(i));
    return hall;
  };
  // The director keeps the step after this function has returned, so the step owns its copies of
  // screen and what and holds no reference to locals.
  const auto look = [&](std::string_view step, std::function<void(CampWarSingleMainMediator&, const Value&)> what) {
    director.setStep(step, [screen, what = std::move(what)](StoryContext&, const Value& args, auto done) {
      if (CampWarSingleMainMediator* hall = screen()) what(*hall, args);
      done();
    });
  };
  look("campWarInnerScale", [](auto& hall, const Value&) { hall.camera().addInnerScale(); });
  look("campWarChangeInnerScale", [](auto& hall, const Value& args) {
    hall.camera().changeInnerScale(static_cast<float>(args["scale"].number(1)), CampWarCamera::kMoveTime);
  });
  look("campWarResumeInnerScale", [](auto& hall, const Value&) { hall.showAll(); });
  look("showCampWarGrid", [](auto& hall, const Value&) { hall.showAll(); });
  director.setStep("checkCampWarTeamStatus", [screen](StoryContext& lesson, const Value&, auto done) {
    CampWarSingleMainMediator* hall = screen();
    // Without a hall the variable becomes false. It is set before done(), so the lesson's next
    // step can already read it.
    lesson.setVar("armyAtHome", hall && hall->offerTeam());
    done();
  });

  const auto show = [&](std::string_view step, const Popup<>& view) {
    director.setStep(step, [screen, view](StoryContext&, const Value&, auto done) {
      if (CampWarSingleMainMediator* hall = screen()) return hall->popup(view, {}, [done](const None&) { done(); });
      done();
    });
  };
  show("showCampWarTeach", kCampWarGuideView);
  show("showCampWarRule", kClubCampRuleView);
}

}  // namespace qel

// Layouts, texts with marks and commands of clips, as an update may bring them.
#include "engine/Layout.h"

#include "common/File.h"
#include "common/Json.h"
#include "engine/Atlas.h"
#include "engine/ClipCommands.h"
#include "engine/DrawList.h"
#include "engine/Markup.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "fuzz/guided/Guided.h"

namespace qel {

std::vector<std::string> seeds() {
  std::vector<std::string> all = {"play", "<font style=\"title 28\" color=\"#ff0000\">a</font><img src=\"x\"/>"};
  for (const std::string& file : dataFiles("asset/ui")) all.push_back(readFile(file).value_or(""));
  return all;
}

void tryOut(std::string_view input) {
  (void)readMarkup(input, {});
  (void)readClipCommands(input);
  // The two readers above get every input as plain text; only what parses as JSON goes on to be
  // built as a layout.
  const JsonResult read = parseJson(input);
  if (!read) return;
  try {
    Stage stage;
    Node& view = stage.root().add(buildLayout(read.value, "fuzz"));
    // Kept from input to input, while the stage and the draw list are made anew for each.
    static const auto atlas = std::make_shared<Atlas>();
    DrawList list(atlas);
    // The same view goes through both widths, so the second round adjusts a layout that has
    // already been adjusted, stepped, drawn and touched.
    for (const float width : {1136.0f, 1386.0f}) {
      stage.resize({width, 640}, {0, 0, width, 640});
      adjustLayout(view);
      stage.step(0.3f);
      list.begin({width, 640}, static_cast<int>(width), 640, DrawList::SlowTextures::ShowNothing);
      stage.draw(list);
      atlas->takeUploads();
      // The finger comes down at a height of 300 and moves and leaves at 340, so each round holds
      // a drag of 40 rather than a tap.
      for (const auto phase : {Touch::Phase::Began, Touch::Phase::Moved, Touch::Phase::Ended})
        stage.touch({.id = 1, .phase = phase, .at = {width / 2, phase == Touch::Phase::Began ? 300.0f : 340.0f}});
      stage.text("a");
    }
  } catch (const std::exception&) {
    // The game tells what is wrong with a layout.
  }
  // Counts the inputs that parse as JSON, also those whose layout throws. The cache of pictures
  // outlives the stage, so it is emptied of unused ones at every thousandth.
  static int number = 0;
  if (++number % 1000 == 0) Pictures::freeUnused();
}

}  // namespace qel

/*
 * Gives text boxes their tap and letter sounds and puts the speaker's portrait into a holder node.
 */
#include "story/nodes/TalkBox.h"

#include "engine/Figure.h"
#include "qel/base/Client.h"
#include "qel/utils/Audio.h"
#include "story/StoryRecipes.h"

namespace qel {

void tapSound(Client& client) { client.get<Audio>().play("Se_Click_Common_3"); }

void letterSound(Client& client, bool isSeen) { client.get<Audio>().play(isSeen ? "Se_type_mid" : "Se_type_soft"); }

// Empties the holder first, so heads don't pile up. The portrait is made for the holder's width
// and placed in its middle.
void showHead(Node& holder, const std::string& model) {
  holder.removeChildren();
  if (!model.empty())
    holder.add(makePortrait(heroOfModel(model), holder.size().width))
        .setPosition(holder.size().width / 2, holder.size().height / 2);
}

}  // namespace qel

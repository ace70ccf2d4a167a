#pragma once

namespace qel {

class EditBox;
class ScreenPart;

/// Tells whoever writes a forbidden word into the field, or more than fits.
void tellInputLimits(ScreenPart& screen, EditBox& field);

}  // namespace qel

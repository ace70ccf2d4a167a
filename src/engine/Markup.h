#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/TextLayout.h"

namespace qel {

/// Reads texts with marks:
///
///   <font face='title' size='22' color='#ffb43e' style='number gold'>..</font>   style: words of Skin::text
///   <b> <i> <u>   <br/>   &lt; &gt; &amp; &quot; &apos; &nbsp;
///   <outline color='#1a0e3a' size='1'>..</outline>   <shadow color='..' x='0' y='-2' blur='3'>..</shadow>
///   <a href='view://bagView'>a link, gold and underlined</a>   <img src='asset/items/IM_Cocoa2.png' height='24'/>
///
/// Whatever isn't a mark stands in the text as it is, so a broken text is still read. See escapeMarkup() for texts from
/// outside.
std::vector<TextSpan> readMarkup(std::string_view text, const TextStyle& style);

/// "#ffb43e", with or without "#", also with two digits of alpha. Others give the fallback.
Color markupColor(std::string_view text, Color fallback);

}  // namespace qel

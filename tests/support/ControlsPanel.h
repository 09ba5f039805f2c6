#pragma once

#include <string_view>

namespace brigade
{

/// A canvas with one of each control, and a text in three scripts. The panel covers the right third of 1280 x 720.
constexpr std::string_view ControlsPanel = R"json({"name": "Canvas", "anchor": "fill", "Canvas": {}, "children": [
  {"name": "Panel", "anchor": "fillRight", "size": [380, 0], "margin": 24, "at": [-24, 0],
   "Image": {"color": "#FFF4E0", "radius": 22, "shadow": 16},
   "VerticalLayoutGroup": {"padding": 16, "spacing": 12, "stretches": true},
   "children": [
    {"name": "Title", "size": [0, 52], "Image": {"color": "#F2594B", "radius": 16, "gradient": 0.1}, "children": [
      {"Label": {"text": "Today's Kitchen", "fontSize": 28, "outline": 0.07, "outlineColor": "#A8322B"}}]},

    {"name": "Story", "ContentSizeFitter": {"vertical": true},
     "RichLabel": {"fontSize": 19, "color": "#3A3050", "alignment": "topLeft",
       "text": "Chop <color=#E8392E>three tomatoes</color>, then <i>cook</i> them <u>slowly</u> in the <size=24>big</size> pot.\n把切好的番茄放进锅里，煮好以后马上端给客人。\nหั่นมะเขือเทศแล้วต้มในหม้อ เสิร์ฟน้ำปั่นเบอร์รี่ให้ลูกค้าที่โต๊ะ"}},

    {"name": "Row", "size": [0, 52], "HorizontalLayoutGroup": {"spacing": 12, "childAlignment": "left"}, "children": [
      {"name": "Button", "size": [0, 52], "LayoutElement": {"flexible": 1}, "Button": {},
       "Image": {"color": "#54C2AC", "radius": 26, "gradient": 0.15, "shadow": 6},
       "children": [{"name": "Text", "Label": {"text": "Cook!", "fontSize": 26}}]},
      {"name": "Toggle", "size": [72, 40], "Toggle": {}, "Image": {"color": "#E4D5BC", "radius": 20}, "children": [
        {"name": "Off", "anchor": "left", "at": [4, 0], "size": 32, "Image": {"radius": 16, "shadow": 4}},
        {"name": "On", "Image": {"color": "#58A848", "radius": 20}, "children": [
          {"anchor": "right", "at": [-4, 0], "size": 32, "Image": {"radius": 16, "shadow": 4}}]}]},
      {"name": "Timer", "size": 48, "Image": {"color": "#3A3050", "radius": 24}, "children": [
        {"margin": 5, "Image": {"color": "#FFC53D", "radius": 24, "fillMethod": "radial", "fillAmount": 0.7}}]}]},

    {"name": "Slider", "size": [0, 32], "Slider": {"value": 0.25}, "Graphic": {}, "children": [
      {"name": "Track", "margin": [14, 10], "Image": {"color": "#E4D5BC", "radius": 6}, "children": [
        {"name": "Fill", "Image": {"color": "#2F8FE0", "radius": 6}},
        {"name": "Handle", "size": 28, "Image": {"radius": 14, "border": 4, "borderColor": "#2F8FE0", "shadow": 5}}]}]},

    {"name": "Dropdown", "size": [0, 44], "Dropdown": {"options": ["English", "简体中文", "ภาษาไทย"]},
     "Image": {"radius": 12, "border": 2, "borderColor": "#E4D5BC"}, "children": [
      {"name": "Label", "margin": [14, 0], "Label": {"color": "#3A3050", "fontSize": 20, "alignment": "left"}},
      {"anchor": "right", "size": 44, "Label": {"text": "▼", "color": "#C99664", "fontSize": 16}},
      {"name": "List", "anchor": "fillBottom", "pivot": [0.5, 1], "at": [0, -4], "Image": {"radius": 12, "shadow": 12},
       "VerticalLayoutGroup": {"padding": 6, "stretches": true}, "ContentSizeFitter": {"vertical": true}, "children": [
        {"name": "Item", "size": [0, 38], "Button": {"highlightedColor": "#FFF0D0"}, "Image": {"radius": 8}, "children": [
          {"margin": [8, 0], "Label": {"color": "#3A3050", "fontSize": 20, "alignment": "left"}}]}]}]},

    {"name": "Name", "size": [0, 44], "InputField": {},
     "Image": {"radius": 12, "border": 2, "borderColor": "#E4D5BC"}, "children": [
      {"name": "Placeholder", "margin": [14, 0],
       "Label": {"text": "Your name", "color": "#3A305060", "fontSize": 20, "alignment": "left"}},
      {"name": "Text", "margin": [14, 0], "Label": {"color": "#3A3050", "fontSize": 20, "alignment": "left"}}]},

    {"name": "Orders", "LayoutElement": {"flexible": 1}, "LoopScrollRect": {"spacing": 6},
     "Image": {"color": "#F3E4C8", "radius": 12}, "children": [
      {"name": "Viewport", "margin": 8, "Mask": {}, "children": [
        {"name": "Content", "anchor": "fillTop", "children": [
          {"name": "Item", "anchor": "fillTop", "size": [0, 34], "Button": {}, "Image": {"radius": 8}, "children": [
            {"name": "Text", "margin": [10, 0], "Label": {"color": "#3A3050", "fontSize": 18, "alignment": "left"}}]}]}]}]}
  ]}]})json";

} // namespace brigade

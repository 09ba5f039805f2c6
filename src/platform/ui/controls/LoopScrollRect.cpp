/*
 * Shows a long list with only a few items. The content is sized for the whole count, so the base
 * class scrolls it and finds its ends as usual. After that movement, each frame works out which
 * indices are in view, marks the cells outside as spare and gives each missing index a spare item
 * or a new copy of the template. SetTotalCount, RefreshCells and ScrollToCell end in the same
 * update, so the cells are right at once and not a frame later.
 */
#include "platform/ui/controls/LoopScrollRect.h"

#include "platform/scene/Blueprint.h"

#include <algorithm>
#include <cmath>

namespace brigade
{

void LoopScrollRect::Describe(Fields& fields)
{
    ScrollRect::Describe(fields);
    fields("spacing", spacing);
    fields("lanes", lanes);
}

void LoopScrollRect::Awake()
{
    ScrollRect::Awake();
    FindTemplate();
}

void LoopScrollRect::FindTemplate()
{
    if (!mTemplate)
        mTemplate = FindBelow<RectTransform>("Item");
    if (mTemplate)
        mTemplate->Object().SetActive(false);
}

void LoopScrollRect::LateUpdate()
{
    ScrollRect::LateUpdate();
    UpdateCells();
}

int LoopScrollRect::Lanes() const
{
    return std::max(lanes, 1);
}

// At least 1 along each axis, because UpdateCells divides by it. Items 80 high with a spacing of
// 10 give 90.
Vector2 LoopScrollRect::Pitch() const
{
    const Vector2 pitch = mTemplate->Size() + spacing;
    return {std::max(pitch.x, 1.0f), std::max(pitch.y, 1.0f)};
}

// Y points up, so a vertical list compares the upper edges: with the content's at 250 and the
// view's at 100, it is scrolled by 150. A horizontal one compares the left edges.
float LoopScrollRect::Scrolled() const
{
    return vertical ? ContentRect().max.y - ViewRect().max.y : ViewRect().min.x - ContentRect().min.x;
}

void LoopScrollRect::SetTotalCount(int count)
{
    // The panel above wakes first and may fill the list then; or the item comes later.
    FindTemplate();
    mTotalCount = std::max(count, 0);
    if (!Content() || !mTemplate)
        return;

    // The content grows away from its first cell.
    const int axis = MainAxis();
    RectTransform& content = *Content();
    Along(axis, content.anchorMin) = Along(axis, content.anchorMax) = Along(axis, content.pivot) =
        static_cast<float>(axis);
    // A row that is partly filled counts whole, and the last has no spacing behind it: 10 cells in
    // 3 lanes make 4 rows, which at a pitch of 90 and a spacing of 10 are 350 long. An empty list
    // would come to -10, hence the 0.
    const float rows = std::ceil(static_cast<float>(mTotalCount) / static_cast<float>(Lanes()));
    Along(axis, content.sizeDelta) = std::max(rows * Along(axis, Pitch()) - Along(axis, spacing), 0.0f);
    // A move by 0 still pulls the content back between its ends, which a list that became shorter
    // needs.
    MoveWithinEnds(axis, 0);
    RefreshCells();
}

void LoopScrollRect::RefreshCells()
{
    // With every cell spare, the update counts each index in view as missing and so calls the
    // listener for it again.
    for (Cell& cell : mCells)
        cell.index = -1;
    UpdateCells();
}

void LoopScrollRect::ScrollToCell(int index)
{
    if (!Content() || !mTemplate)
        return;
    const int line = index / Lanes();
    const float further = static_cast<float>(line) * Along(MainAxis(), Pitch()) - Scrolled();
    MoveWithinEnds(MainAxis(), vertical ? further : -further);
    UpdateCells();
}

void LoopScrollRect::UpdateCells()
{
    if (!Content() || !mTemplate)
        return;
    // Clamped as a floating-point number, since converting one that is out of range to int is
    // undefined. fmax also turns a NaN into 0.
    const auto cellAt = [&](float row)
    { return static_cast<int>(std::fmin(std::fmax(double{row} * Lanes(), 0), mTotalCount)); };
    const float pitch = Along(MainAxis(), Pitch());
    // From the first row partly in view to behind the last: scrolled by 200 in a view of 300 with
    // a pitch of 90, these are rows 2 to 5, or cells 4 to 11 in two lanes.
    const int begin = cellAt(std::floor(Scrolled() / pitch));
    const int end = cellAt(std::ceil((Scrolled() + Along(MainAxis(), ViewRect().Size())) / pitch));

    std::erase_if(mCells, [](const Cell& cell) { return !cell.item; });
    for (Cell& cell : mCells)
        if (cell.index < begin || cell.index >= end)
            cell.index = -1;

    // A listener may change the list, or destroy it.
    for (int index = begin; index < std::min(end, mTotalCount) && mTemplate; ++index)
        if (std::ranges::find(mCells, index, &Cell::index) == mCells.end())
            ShowCell(index);
    // Spare items are hidden only now, so one that was used again above stays active throughout.
    for (std::size_t i = 0; i < mCells.size(); ++i)
        if (mCells[i].index < 0 && mCells[i].item)
            mCells[i].item->Object().SetActive(false);
}

void LoopScrollRect::ShowCell(int index)
{
    auto cell = std::ranges::find_if(mCells, [](const Cell& each) { return each.index < 0 && each.item; });
    if (cell == mCells.end())
    {
        SceneObject& copy = Blueprint::Of(mTemplate->Object())->Instantiate(Content());
        cell = mCells.insert(mCells.end(), {copy.GetComponent<RectTransform>()});
    }
    // Set before the listener runs, so that an UpdateCells within it finds this index taken.
    cell->index = index;

    // A stretched item stays stretched across the list.
    RectTransform& item = *cell->item;
    for (const int axis : {0, 1})
    {
        if (axis != MainAxis() && Lanes() == 1)
            continue;
        const int step = axis == MainAxis() ? index / Lanes() : index % Lanes();
        item.PlaceAlong(axis, static_cast<float>(step) * Along(axis, Pitch()), Along(axis, mTemplate->Size()));
    }
    item.Object().SetActive(true);
    onFillItem.Invoke(&item.Object(), index);
}

} // namespace brigade

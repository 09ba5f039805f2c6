#pragma once

#include "platform/ui/controls/ScrollRect.h"

#include <vector>

namespace brigade
{

/// A scroll list of any number of cells of one size, which has only the items in view and uses them again. They are
/// copies of "Item" in the content. It scrolls down when it is vertical, else to the right.
class LoopScrollRect : public ScrollRect
{
public:
    Vector2 spacing;
    int lanes = 1; ///< cells side by side

    /// An item comes into view as the cell of that index; it still shows what it showed before.
    Signal<SceneObject*, int> onFillItem;

    int TotalCount() const { return mTotalCount; }

    /// Also fills the cells in view again.
    void SetTotalCount(int count);

    /// Fills the cells in view again.
    void RefreshCells();

    /// Brings a cell to the start of the view, or as near to it as the list allows.
    void ScrollToCell(int index);

protected:
    void Describe(Fields& fields) override;
    void Awake() override;
    void LateUpdate() override;

private:
    struct Cell
    {
        Handle<RectTransform> item;
        int index = -1; ///< -1 while it is spare
    };

    int MainAxis() const { return vertical ? 1 : 0; }
    int Lanes() const;

    /// From one cell to the next.
    Vector2 Pitch() const;

    /// How far the start of the view is from that of the content.
    float Scrolled() const;

    void FindTemplate();
    void UpdateCells();
    void ShowCell(int index);

    int mTotalCount = 0;
    Handle<RectTransform> mTemplate;
    std::vector<Cell> mCells;
};

} // namespace brigade

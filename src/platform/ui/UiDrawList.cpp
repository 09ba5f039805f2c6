/*
 * Collects visible quads in drawing order and groups them by texture.
 */
#include "platform/ui/UiDrawList.h"

namespace brigade
{

void UiDrawList::Clear()
{
    mQuads.clear();
    mBatches.clear();
}

void UiDrawList::Add(const UiQuad& quad, const Texture* texture)
{
    if (quad.area.IsEmpty() || quad.frame.Bounds(quad.area).Intersection(quad.clip).IsEmpty())
        return;
    // Quads without a texture join the current batch, so the textures A, none, A, B make two
    // batches, not four.
    if (mBatches.empty() || (texture && mBatches.back().texture && mBatches.back().texture != texture))
        mBatches.push_back({nullptr, mQuads.size(), 0});
    if (texture)
        mBatches.back().texture = texture;
    ++mBatches.back().count;
    mQuads.push_back(quad);
}

} // namespace brigade

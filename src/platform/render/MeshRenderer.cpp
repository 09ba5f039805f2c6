/*
 * Lets a renderer swap its shared mesh for a private copy, and binds the mesh to a blueprint's
 * shapes.
 */
#include "platform/render/MeshRenderer.h"

#include "platform/scene/Fields.h"

namespace brigade
{

const std::shared_ptr<Mesh>& MeshRenderer::OwnMesh()
{
    if (!mOwnsMesh)
    {
        mMesh = mMesh ? std::make_shared<Mesh>(*mMesh) : std::make_shared<Mesh>();
        // The copied low detail would not follow later changes to this mesh.
        mMesh->SetLowDetail(nullptr);
    }
    mOwnsMesh = true;
    return mMesh;
}

void MeshRenderer::Describe(Fields& fields)
{
    fields("shapes", mMesh);
    Renderer::Describe(fields);
}

} // namespace brigade

#pragma once

#include "platform/render/Renderer.h"

#include <memory>

namespace brigade
{

/// Shows a mesh: in a blueprint, a list of shapes. Without one it shows a stand-in.
class MeshRenderer : public Renderer
{
public:
    /// The mesh, which others may use too.
    const std::shared_ptr<Mesh>& SharedMesh() const { return mMesh; }

    /// A mesh that only this renderer uses, to be changed or rebuilt: the first call puts a copy in place of the
    /// shared one.
    const std::shared_ptr<Mesh>& OwnMesh();

    const Mesh* PrepareMesh() override { return mMesh ? mMesh.get() : &Mesh::StandIn(); }

protected:
    void Describe(Fields& fields) override;

private:
    std::shared_ptr<Mesh> mMesh;
    bool mOwnsMesh = false;
};

} // namespace brigade

/*
 * Keeps a copy of each mesh in OpenGL buffers and draws runs of instances from them. Upload fills
 * one shared instance buffer for a whole pass; Draw then binds a mesh, points the instance
 * attributes at its run in that buffer and makes the call. The index given to Draw therefore
 * counts in the order of the last Upload.
 */
#include "screen/MeshDrawer.h"

#include "platform/device/Device.h"

#include <cstddef>

namespace brigade
{

void MeshDrawer::Upload(std::span<const Drawable* const> drawables)
{
    mInstances.clear();
    for (const Drawable* const drawable : drawables)
        mInstances.push_back({drawable->placement, drawable->color});
    glBindBuffer(GL_ARRAY_BUFFER, mInstanceBuffer.Name());
    glBufferData(GL_ARRAY_BUFFER, std::span(mInstances).size_bytes(), mInstances.data(), GL_STREAM_DRAW);
}

void MeshDrawer::Bind(const Mesh& mesh)
{
    Copy& copy = mCopies[mesh];
    glBindVertexArray(copy.layout.Name());
    if (copy.revision == mesh.Revision())
        return;

    // Revision 0 marks a copy that was never filled. A mesh that is sent a second time is expected
    // to change again, hence GL_STREAM_DRAW.
    const GLenum usage = copy.revision == 0 ? GL_STATIC_DRAW : GL_STREAM_DRAW;
    copy.revision = mesh.Revision();
    glBindBuffer(GL_ARRAY_BUFFER, copy.vertices.Name());
    glBufferData(GL_ARRAY_BUFFER, std::span(mesh.Vertices()).size_bytes(), mesh.Vertices().data(), usage);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, copy.indices.Name());
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, std::span(mesh.Indices()).size_bytes(), mesh.Indices().data(), usage);

    // The vertex array records the buffer bound now, so the vertices must still be bound here.
    GlAttribute(0, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, position));
    GlAttribute(1, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, normal));
    GlAttribute(2, 2, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, uv));
    GlAttribute(3, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), offsetof(Vertex, finish.color));
    GlAttribute(4, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), offsetof(Vertex, finish.gloss));
}

void MeshDrawer::Draw(const Drawable& first, std::size_t index, std::size_t count)
{
    Bind(*first.mesh);

    // OpenGL ES 3.0 has no base instance: the attributes begin at the run.
    const std::size_t start = index * sizeof(Instance);
    glBindBuffer(GL_ARRAY_BUFFER, mInstanceBuffer.Name());
    // The vertex array still holds the offsets of its last run, so they are set for each call.
    for (GLuint column = 0; column < 4; ++column)
        GlAttribute(5 + column, 3, GL_FLOAT, sizeof(Instance), start + column * sizeof(Vector3), 1);
    GlAttribute(9, 4, GL_FLOAT, sizeof(Instance), start + offsetof(Instance, color), 1);

    // A mirrored placement reverses the winding of the triangles; without the switch, culling
    // would remove the wrong side.
    glFrontFace(first.placement.Mirrors() ? GL_CCW : GL_CW);
    glDrawElementsInstanced(GL_TRIANGLES, static_cast<GLsizei>(first.mesh->Indices().size()), GL_UNSIGNED_INT, nullptr,
                            static_cast<GLsizei>(count));
    ++gDrawCalls;

    // A software rasteriser prepares triangles on this thread. Its others fill them meanwhile, but only after a flush.
    constexpr std::size_t EnoughTriangles = 15'000;
    // For example, 100 instances of 600 indices make 20,000 triangles, which is enough for a
    // flush.
    mUnflushedTriangles += count * first.mesh->Indices().size() / 3;
    if (mUnflushedTriangles > EnoughTriangles && Device::Current().hasSoftwareGraphics)
    {
        glFlush();
        mUnflushedTriangles = 0;
    }
}

} // namespace brigade

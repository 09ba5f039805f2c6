#pragma once

#include "platform/io/Json.h"
#include "platform/render/Mesh.h"

#include <memory>
#include <vector>

namespace brigade
{

/// Merges the shapes of a description into one mesh; docs/assets.md has the notation. A shape that cannot be read is
/// logged and left out.
class ShapeReader
{
public:
    /// The mesh of a list of shapes.
    static std::shared_ptr<Mesh> ReadShapes(const JsonValue& shapes);

    /// The mesh of a blueprint's object with all that is below it.
    static std::shared_ptr<Mesh> ReadModel(const JsonValue& node);

private:
    /// One shape of the mesh, which can be made again with other sides.
    struct Part;

    /// What a shape takes over from the groups around it.
    struct Context
    {
        Affine placement;
        Finish finish;
        bool isColorFixed = false; ///< a model's colour is overridden by the colour of whoever names the model
        int depth = 0;
    };

    ShapeReader();
    ~ShapeReader();

    void AddList(const JsonValue& shapes, const Context& context);
    void AddCopies(const JsonValue& shape, Context context);
    void AddContent(const JsonValue& shape, const Context& context);
    void AddNode(const JsonValue& node, Context context);
    void AddModel(const JsonValue& path, Context context);

    /// The one shape that the entry names; without `make` when it names none.
    static Part PartOf(const JsonValue& shape, const Context& context);
    void AddPart(Part part);

    /// Counts one more entry; false when there are more than any model has.
    bool HasRoom(const Context& context);

    std::shared_ptr<Mesh> mMesh = std::make_shared<Mesh>();
    std::vector<Part> mParts;
    int mEntries = 0;
    bool mIsFull = false;
};

} // namespace brigade

#pragma once

#include "fixedpoint/FPVector.h"
#include "platform/scene/Color.h"
#include "platform/scene/Component.h"
#include "platform/scene/VectorMath.h"

#include <memory>
#include <string>
#include <vector>

namespace brigade
{

class Material;

/// A debugging aid: collects a label for each cell of the kitchen's lattice, and a path.
class LatticeDrawer final : public Component
{
public:
    struct Label
    {
        Vector3 position;
        std::string text; ///< the cell's indexes and the guids of its stations
        bool walkable;
    };

    static constexpr Color WalkColor{30 / 255.0F, 102 / 255.0F, 201 / 255.0F, 0.6F};
    static constexpr Color UnwalkColor{1, 0, 0, 0.5F};
    static inline Vector3 BoxSize{1, 1, 1};
    static inline std::vector<FPVector2> WalkPoints;

    bool IsNeedRef = false;

    /// The scene's drawer, which is made when there is none.
    static LatticeDrawer& GetDrawer();
    /// The material of its lines, made once: blended, two-sided and without depth writes.
    static const std::shared_ptr<Material>& CreateLineMaterial();

    /// Labels the lattice as it is now.
    void Init();
    void PostLabel(Label label) { _labels.push_back(std::move(label)); }
    const std::vector<Label>& Labels() const { return _labels; }
    static void ShowPath(std::vector<FPVector2> path) { WalkPoints = std::move(path); }

protected:
    void Describe(Fields& fields) override;

private:
    static constexpr float _initY = 0.5F;

    std::vector<Label> _labels;
};

} // namespace brigade

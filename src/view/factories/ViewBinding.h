#pragma once

#include "view/base/MonoMoveable.h"
#include <memory>
#include <span>

namespace brigade
{

/// The steps that all view factories share.
struct ViewBinding
{
    /// The scene node at a path of child indexes; null when a child is missing.
    static SceneObject* NodeAt(Transform& root, std::span<const int> path)
    {
        Transform* node = &root;
        for (std::size_t i = 0; node && i < path.size(); ++i)
            node = node->GetChild(path[i]);
        return node ? &node->Object() : nullptr;
    }

    /// Binds a view to its battle object and to a model that stays the caller's or the scene's. Null stays null.
    template <class View>
    static std::unique_ptr<View> Bind(std::unique_ptr<View> view, int guid, Team team, SceneObject& model)
    {
        if (view)
        {
            view->SetBind(guid, team);
            view->MonoRebind(model);
        }
        return view;
    }

    /// Hands a pooled model to the view that is bound to it; without a view the model goes back to the pool.
    template <class View>
    static std::unique_ptr<View> Own(std::unique_ptr<View> view, PooledObject& model)
    {
        if (view)
        {
            view->SetPooled();
            model.Release();
        }
        return view;
    }

    /// Both at once.
    template <class View>
    static std::unique_ptr<View> Bind(std::unique_ptr<View> view, int guid, Team team, PooledObject model)
    {
        return Own(Bind(std::move(view), guid, team, *model), model);
    }
};

} // namespace brigade

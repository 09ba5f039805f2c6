#pragma once

#include "framework/ui/IUIActionHandler.h"
#include "frontend/ui/BaseUI.h"

#include <concepts>
#include <string>

namespace brigade
{

/// A reusable element such as a dialog or a spinner. Without a parent it goes to the pop-up layer. Creating one whose
/// model is missing gives null.
class BaseItem : public BaseUI, public IUIActionHandler
{
public:
    /// From the model of a resource id.
    template <std::derived_from<BaseItem> Item>
    static Item* Create(int path, Transform* parent)
    {
        return _create<Item>(Instantiate(path), parent);
    }

    /// From a model among the packaged resources, named without its extension.
    template <std::derived_from<BaseItem> Item>
    static Item* Create(const std::string& path, Transform* parent)
    {
        return _create<Item>(Instantiate(path), parent);
    }

    /// From the instance pool of a resource id, to which DoClose returns it.
    template <std::derived_from<BaseItem> Item>
    static Item* CreateFromPool(int path, Transform* parent)
    {
        Item* const item = _create<Item>(TakeFromPool(path), parent);
        if (item)
            static_cast<BaseItem*>(item)->mFromPool = true;
        return item;
    }

    /// The child "ROOT", or else the own node.
    Transform& Root();
    Transform* Find(std::string_view name) override { return Root().Find(name); }

    void DoOpen() final {}

    /// Ends this component, and returns the object to its pool or destroys it.
    void DoClose() final;

    void DoShow(bool show) { Object().SetActive(show); }

protected:
    void StartBase() override {}
    void OnDestroyBase() override {}

private:
    template <class Item>
    static Item* _create(SceneObject* instance, Transform* parent)
    {
        if (!instance)
            return nullptr;
        Item* const item = &instance->AddComponent<Item>();
        Place(*instance, parent);
        return item;
    }

    static SceneObject* Instantiate(int path);
    static SceneObject* Instantiate(const std::string& path);
    static SceneObject* TakeFromPool(int path);
    static void Place(SceneObject& instance, Transform* parent);

    bool mFromPool = false;
    Handle<Transform> mRoot;
};

} // namespace brigade

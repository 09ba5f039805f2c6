#pragma once

#include <cstddef>
#include <vector>

namespace brigade
{

/// Base of a class whose objects are found without a search of the scene: `class Light : public Instances<Light>`.
template <class T>
class Instances
{
public:
    /// Every object that exists, in no particular order: components that are switched off or destroyed too.
    static const std::vector<T*>& All() { return List(); }

    Instances(const Instances&) = delete;
    Instances& operator=(const Instances&) = delete;

protected:
    /// Takes the object that this is the base of.
    explicit Instances(T* self) : mIndex(List().size()) { List().push_back(self); }

    ~Instances()
    {
        if (mIndex + 1 < List().size())
        {
            List()[mIndex] = List().back();
            static_cast<Instances*>(List()[mIndex])->mIndex = mIndex;
        }
        List().pop_back();
    }

private:
    static std::vector<T*>& List()
    {
        // Never freed, like the scene itself.
        static auto& list = *new std::vector<T*>;
        return list;
    }

    std::size_t mIndex;
};

} // namespace brigade

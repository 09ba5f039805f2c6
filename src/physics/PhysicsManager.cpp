/*
 * Runs the physics world for components registered by guid and passes the world's callbacks on to
 * them. Initialize builds the world and installs this manager as its listener and as the contact
 * filter's callback. Update steps the world, then destroys bodies left by ended falls, begins the
 * falls requested meanwhile and applies the drags. Callbacks may remove components or clear the
 * manager in the middle of a step, so removed components stay in mRemoved, and the old world in
 * mLastWorld, until a later Update lets them go.
 */
#include "physics/PhysicsManager.h"

#include "core/Debugger.h"
#include "physics/common/PhysicsConfig.h"
#include "physics/dynamics/DefaultContactFilter.h"

#include <algorithm>
#include <utility>

namespace brigade
{

void PhysicsManager::Initialize(FP frameLength)
{
    Clear();
    PhysicsConfig::Config(); // read now, not in the first step
    mWorldSpace = std::make_shared<physics::World>(FPVector2(0, -10));
    mWorldSpace->SetContactListener(this);
    mWorldSpace->DestructionListener = this;
    physics::DefaultContactFilter::Shared().SetFilterCallback([this](physics::Fixture& a, physics::Fixture& b)
                                                              { return OnContactFilterHandle(a, b); });

    const FP trapMoveSpeed = FP::Ratio(30, 20);
    // The frame length is in milliseconds, so this is the way of one step: 1.5 units a second and
    // 50 ms give 0.075.
    mDragSpeed = trapMoveSpeed * frameLength / 1000;
}

void PhysicsManager::Clear()
{
    // A step or a change of a body may be in progress, and must find no listener left to call.
    if (mWorldSpace)
    {
        mWorldSpace->SetContactListener(nullptr);
        mWorldSpace->GetDeferredEventManager().ClearEvent();
        for (physics::Body& body : mWorldSpace->Bodies())
            body.PositionUpdated = nullptr;
        // The world is kept rather than freed, since one of its own methods may have led here
        // through a callback.
        mLastWorld = std::exchange(mWorldSpace, nullptr);
    }
    // The filter is shared and outlasts the world, and its callback points to this manager.
    physics::DefaultContactFilter::Shared().SetFilterCallback(nullptr);
    PhysicsConfig::Clear();
    mPhysicsObjDic.clear();
    // The list is emptied before the loop, so whatever Destroy sets off finds no half-cleared
    // components in it.
    for (auto& component : std::exchange(mPhysicsObjs, {}))
    {
        component->Destroy(); // its body goes with the world
        mRemoved.push_back(std::move(component));
    }
    DeathHeight = 0;
    mDrags.clear();
    mDropImitates.clear();
    mLeftBodies.clear();
}

void PhysicsManager::Update(FP deltaTime)
{
    if (!mWorldSpace)
        return;
    mRemoved.clear();
    mLastWorld = nullptr;

    // This copy keeps the world alive until the end of the method, even if a callback of the step
    // clears the manager.
    const auto world = mWorldSpace;
    world->Step(deltaTime / 1000, 4, 3);
    // Clear or Initialize ran during the step, so the lists below belong to another world or to
    // none.
    if (world != mWorldSpace)
        return;

    // EndDropImitate left these bodies here because the world was locked.
    for (physics::Body* body : std::exchange(mLeftBodies, {}))
        world->DestroyBody(*body);
    // A fall requested while the world was locked has no body yet.
    for (const auto& drop : mDropImitates)
        if (!drop->Body)
            drop->Begin(*world);
    MoveDragged();
}

void PhysicsManager::MoveDragged()
{
    // Whatever a listener throws, the next step begins without old directions.
    struct Guard
    {
        std::vector<Drag>& drags;
        ~Guard() { drags.clear(); }
    } const guard{mDrags};

    // By index, since the position callbacks may add drags.
    for (size_t i = 0; i < mDrags.size(); ++i)
    {
        // A copy, since a drag added by SetPosition may move the vector's storage.
        const Drag drag = mDrags[i];
        // Just the direction of the sum counts: pushes of (1, 0, 0) and (0, 0, 1) move the object
        // one mDragSpeed along the diagonal, no faster than a single push.
        if (IPhysicsComponent* const component = GetPhysicsComponent(drag.guid))
            component->SetPosition(component->Position() + FPVector::Normalize(drag.direction) * mDragSpeed);
    }
}

void PhysicsManager::AppendDragDirection(int guid, FPVector direction)
{
    const auto drag = std::ranges::find(mDrags, guid, &Drag::guid);
    if (drag == mDrags.end())
        mDrags.push_back({guid, direction});
    else
        drag->direction += direction;
}

void PhysicsManager::NotifyRefreshContact()
{
    if (mWorldSpace)
        mWorldSpace->NotifyNewFixture();
}

// Gives null without a log entry, for callers that may meet a component already removed.
IPhysicsComponent* PhysicsManager::Find(int guid) const
{
    const auto found = mPhysicsObjDic.find(guid);
    return found == mPhysicsObjDic.end() ? nullptr : found->second;
}

// Unlike Find, this logs a missing component and treats a destroyed one as missing too.
IPhysicsComponent* PhysicsManager::GetPhysicsComponent(int guid) const
{
    IPhysicsComponent* const component = Find(guid);
    if (!component)
        Debugger::LogError("Not found PhysicsComponent, guid = {0}", guid);
    else if (component->IsDestroyed())
        Debugger::LogWarning("The PhysicsComponent is destroyed , guid = {0}", guid);
    return component && !component->IsDestroyed() ? component : nullptr;
}

// Gives -1 when no living component is registered under the guid.
int PhysicsManager::GetGuid(const IPhysicsComponent& component) const
{
    const int guid = component.GUID();
    return GetPhysicsComponent(guid) ? guid : -1;
}

void PhysicsManager::AddPhysicsComponent(IPhysicsComponent& component)
{
    const int guid = component.GUID();
    // The first component under a guid stays. The dictionary holds plain pointers, and
    // mPhysicsObjs keeps the components alive.
    if (mPhysicsObjDic.try_emplace(guid, &component).second)
        mPhysicsObjs.push_back(component.shared_from_this());
    else
        Debugger::LogError("PhysicsComponent已经添加过了, guid = {0}", guid);
}

void PhysicsManager::RemovePhysicsComponent(IPhysicsComponent& component)
{
    const int guid = component.GUID();
    if (!mWorldSpace)
    {
        Debugger::LogWarning("The PhysicsManager class is not Initialize, guid = {0}", guid);
        return;
    }
    // What is removed is the component registered under the guid, which need not be the one passed
    // in.
    IPhysicsComponent* const registered = Find(guid);
    if (!registered)
        return;

    // Destroying the body may run exit callbacks that clear the manager, so the world is held
    // here.
    const auto world = mWorldSpace;
    EndDropImitate(*registered);
    if (registered->Body() && !world->DestroyBody(*registered->Body()))
    {
        // The world is locked. Other clients go on with this body in their way, and so must this one.
        component.ForgetOwner();
        return;
    }
    EndDropImitate(*registered); // an exit callback may have started another fall
    // Not earlier, since destroying the body ends its contacts, and NotifyBoth finds the two
    // components by guid. Without the entry, neither side would hear of the exit.
    mPhysicsObjDic.erase(guid);
    const auto found = std::ranges::find(mPhysicsObjs, registered, &std::shared_ptr<IPhysicsComponent>::get);
    // An exit callback that cleared the manager has already emptied the list.
    if (found != mPhysicsObjs.end())
    {
        // Held until a later Update, since the caller may be a method of this very component.
        mRemoved.push_back(std::move(*found));
        mPhysicsObjs.erase(found);
    }
    registered->UnbindFromMovers();
    registered->Destroy();
    // Usually the same one, unless a guid was registered twice.
    component.Destroy();
}

void PhysicsManager::RunDropImitate(IPhysicsComponent& component, bool canStop)
{
    if (IsDroping(component))
    {
        Debugger::LogError("此单位已经在模拟掉落状态, guid = {0}", component.GUID());
        return;
    }
    if (!mWorldSpace)
        return;
    // The drop shares ownership of the component, which therefore lives at least as long as its
    // fall.
    auto& drop =
        mDropImitates.emplace_back(std::make_unique<DropImitateComponent>(component.shared_from_this(), canStop));
    // In a locked world the body stays null, and Update calls Begin after the step.
    if (!mWorldSpace->IsLocked())
        drop->Begin(*mWorldSpace);
}

void PhysicsManager::EndDropImitate(const IPhysicsComponent& component)
{
    const auto found =
        std::ranges::find(mDropImitates, &component, [](const auto& drop) { return drop->BindComponent.get(); });
    if (found == mDropImitates.end())
        return;
    // Moved out first, so that the drop, and the component it holds, live until this method
    // returns.
    const auto drop = std::move(*found);
    mDropImitates.erase(found);
    if (!drop->Body)
        return;
    // The body may outlast the drop until the step is over and must not report to it any more.
    drop->Body->PositionUpdated = nullptr;
    if (mWorldSpace->IsLocked())
        mLeftBodies.push_back(drop->Body);
    else
        mWorldSpace->DestroyBody(*drop->Body);
}

// Compares the object itself, not its guid, so a second component with the same guid is not taken
// for the falling one.
DropImitateComponent* PhysicsManager::GetDropImitate(const IPhysicsComponent& component) const
{
    for (const auto& drop : mDropImitates)
        if (drop->BindComponent.get() == &component)
            return drop.get();
    return nullptr;
}

std::shared_ptr<physics::Joint> PhysicsManager::CreateJoint(const physics::JointDef& def)
{
    if (!mWorldSpace)
    {
        Debugger::LogError("The PhysicsManager class is not Initialize");
        return nullptr;
    }
    physics::Joint* const joint = mWorldSpace->CreateJoint(def);
    // The caller gets a share in the joint, or null when the world did not create one.
    return joint ? joint->shared_from_this() : nullptr;
}

void PhysicsManager::DestroyJoint(physics::Joint& joint)
{
    if (mWorldSpace)
        mWorldSpace->DestroyJoint(joint);
    else
        Debugger::LogError("The PhysicsManager class is not Initialize");
}

bool PhysicsManager::OnContactFilterHandle(physics::Fixture& a, physics::Fixture& b)
{
    const int guidA = a.GetBody().GUID;
    const int guidB = b.GetBody().GUID;
    // A guid of 0 stands for no component, as with the bodies of falls, which are created without
    // one and so collide with nothing.
    if (guidA == 0 || guidB == 0)
        return false;
    IPhysicsComponent* const componentA = Find(guidA);
    IPhysicsComponent* const componentB = Find(guidB);
    if (!componentA || !componentB)
    {
        Debugger::LogError("ContactFilter guidA = {0} | guidB = {1} is Null !!!", guidA, guidB);
        return false;
    }
    // One willing side is enough for a collision, and the second is not asked when the first
    // agrees.
    return componentA->OnContactFilterHandle(*componentB) || componentB->OnContactFilterHandle(*componentA);
}

template <typename Notify>
void PhysicsManager::NotifyBoth(const char* event, const physics::Contact& contact, Notify notify)
{
    // The first callback may destroy either body, and the contact with it.
    const int guidA = contact.FixtureA().GetBody().GUID;
    const int guidB = contact.FixtureB().GetBody().GUID;
    IPhysicsComponent* a = Find(guidA);
    IPhysicsComponent* b = Find(guidB);
    if (!a || !b)
        return;
    // A registered component may have no body, and then neither side is notified.
    if (!a->Body() || !b->Body())
    {
        Debugger::LogError("{0}  bodyA = {1}  | bodyB = {2} is Null !!!", event, a->Body() ? guidA : 0,
                           b->Body() ? guidB : 0);
        return;
    }
    notify(*a, *b->Body());

    // Both are looked up again, since the first callback may have removed either. IsEnabled is
    // false once the contact has been destroyed, so the second side hears nothing of a touch that
    // is over. ContactManager::Destroy switches the contact off after its call to EndContact, so
    // an exit still reaches both.
    a = Find(guidA);
    b = Find(guidB);
    if (a && b && a->Body() && contact.IsEnabled())
        notify(*b, *a->Body());
}

void PhysicsManager::BeginContact(physics::Contact& contact)
{
    NotifyBoth("BeginContact", contact,
               [](IPhysicsComponent& component, physics::Body& other) { component.OnCollisionEnter(other); });
}

void PhysicsManager::StayContact(physics::Contact& contact)
{
    // Of the three events, this is the one that also hands over the contact.
    NotifyBoth("StayContact", contact,
               [&](IPhysicsComponent& component, physics::Body& other) { component.OnCollisionStay(other, contact); });
}

void PhysicsManager::EndContact(physics::Contact& contact)
{
    NotifyBoth("EndContact", contact,
               [](IPhysicsComponent& component, physics::Body& other) { component.OnCollisionExit(other); });
}

// Components registered during the pass join the end of the list and still get their turn in it.
void PhysicsManager::LateUpdate()
{
    // By index, since components may come and go meanwhile.
    for (size_t i = 0; i < mPhysicsObjs.size(); ++i)
        if (mPhysicsObjs[i]->IsNeedLateUpdate)
            mPhysicsObjs[i]->LateUpdate();
}

} // namespace brigade

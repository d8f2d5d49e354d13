// Objects with an intrusive reference count, and weak links to anything that can be called back.
// What loses its last reference lives on, whole, until the end of the frame.
#pragma once

#include <cstdint>
#include <memory>
#include <type_traits>
#include <utility>

namespace engine {

// Base of every object, delegate and source that others call later.
// Inherited virtually, so that a screen may be a node, a table source and a delegate at once.
class Trackable {
public:
    Trackable();
    virtual ~Trackable();
    Trackable(const Trackable&) = delete;
    Trackable& operator=(const Trackable&) = delete;

    std::uint32_t id() const { return id_; } // never reused in a run

    struct Link {
        Trackable* target;     // null once the destructor has started
        bool dropped = false;  // waiting for the end of the frame: must not be called any more
        bool asleep = false;   // a node that is not entered, or paused: its timers and touches wait
        bool enlisted = false; // known to the scheduler, the dispatcher or the notification centre
        bool isCallable() const { return target && !dropped; }
        bool isAwake() const { return target && !dropped && !asleep; }
    };
    const std::shared_ptr<Link>& link() const { return link_; }

protected:
    // Takes the target off the scheduler, the dispatcher and the notification centre; weak links read null.
    void forget();

private:
    std::uint32_t id_;
    std::shared_ptr<Link> link_;
};

class Object : public virtual Trackable {
public:
    // Called by RefPtr only.
    void addReference()
    {
        if (references_++ == 0)
            link()->dropped = false;
    }
    void dropReference()
    {
        if (--references_ == 0)
            queue();
    }
    int referenceCount() const { return references_; }

    // Destroys what was dropped, in that order; what those destructors drop goes too.
    static void destroyDropped();

protected:
    ~Object() override;

private:
    void queue();
    int references_ = 1;
    bool queued_ = false; // stays set while the destructor runs, so that nobody queues it again
};

template <class T>
class RefPtr {
public:
    RefPtr() = default;
    RefPtr(std::nullptr_t) { }
    RefPtr(T* object)
        : object_(object)
    {
        if (object_)
            object_->addReference();
    }
    RefPtr(const RefPtr& other)
        : RefPtr(other.object_)
    {
    }
    template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
    RefPtr(const RefPtr<U>& other)
        : RefPtr(static_cast<T*>(other.get()))
    {
    }
    RefPtr(RefPtr&& other) noexcept
        : object_(std::exchange(other.object_, nullptr))
    {
    }
    ~RefPtr()
    {
        if (object_)
            object_->dropReference();
    }
    RefPtr& operator=(RefPtr other) noexcept
    {
        std::swap(object_, other.object_);
        return *this;
    }

    // Takes over the reference that a new object starts with.
    static RefPtr adopt(T* object)
    {
        RefPtr p;
        p.object_ = object;
        return p;
    }

    T* get() const { return object_; }
    T* operator->() const { return object_; }
    T& operator*() const { return *object_; }
    explicit operator bool() const { return object_ != nullptr; }
    operator T*() const { return object_; }

private:
    T* object_ = nullptr;
};

template <class T, class... Args>
RefPtr<T> make(Args&&... args)
{
    return RefPtr<T>::adopt(new T(std::forward<Args>(args)...));
}

// make + init(...): null when init refuses.
template <class T, class... Args>
RefPtr<T> makeInit(Args&&... args)
{
    auto object = make<T>();
    return object->init(std::forward<Args>(args)...) ? object : nullptr;
}

template <class T>
class WeakPtr {
public:
    WeakPtr() = default;
    WeakPtr(std::nullptr_t) { }
    WeakPtr(T* object)
        : object_(object)
        , link_(object ? object->Trackable::link() : nullptr)
    {
    }
    template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
    WeakPtr(const RefPtr<U>& object)
        : WeakPtr(static_cast<T*>(object.get()))
    {
    }

    T* get() const { return link_ && link_->target ? object_ : nullptr; }
    // Null also for an object that only waits for the end of the frame.
    T* callable() const { return link_ && link_->isCallable() ? object_ : nullptr; }
    T* operator->() const { return get(); }
    explicit operator bool() const { return get() != nullptr; }

private:
    T* object_ = nullptr;
    std::shared_ptr<Trackable::Link> link_;
};

} // namespace engine

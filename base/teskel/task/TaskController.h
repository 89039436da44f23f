// A queue of tasks, run once a frame. The first task runs until its handler says that it is finished; then
// the next one runs in the same frame. A task may open chains of childs, which run before it in every frame.
// The behaviour of agents and the steps of map scripts are such queues.
#pragma once

#include "base/teskel/task/Task.h"

namespace tarnwick::velto::teskel::task {

class TaskController : public Object, public util::ISerializable {
public:
    // Does one step of the task, and sets `finish` when that was the last. The result is for handlers that
    // call each other: whether this one knew the task.
    using DoTaskDelegate = std::function<bool(TaskController& controller, Task& task, bool& finish)>;

    explicit TaskController(DoTaskDelegate method);
    // Without a handler every task is finished at once.
    void SetDoTaskMethod(DoTaskDelegate method);

    void Update();

    // While a task runs, new tasks follow it in the order of their coming; otherwise they go to the end.
    virtual Ref<Task> Add(const Ref<Task>& add);
    void BeginInsert() { beginInsert_ = true; }  // the next added task goes to the front
    // Tasks added between the two become a chain of childs of the running task, of the one added last, or of
    // the first. Childs that are finished at once run the task again in the same frame: if it opened such
    // childs in every run, the frame would never end.
    void BeginChilds();
    void BeginChilds(Task& parent);  // of any task of this queue
    void EndChilds();
    void Remove(Task& task) { task.Id = ui::Id::Empty; }  // as soon as its childs are finished
    virtual void Clear();

    // Childs don't count here.
    const Ref<Task>& First() const { return first_; }
    Ref<Task> Last() const;
    const ui::Id& FirstId() const { return first_ ? first_->Id : ui::Id::Empty; }
    bool Empty() const { return !first_; }
    int32_t GetTotal() const;

    // Childs come behind their task and before those that follow it.
    Ref<Task> Search(int32_t id) const;
    Array<Ref<Task>> SearchAll(int32_t id) const;
    // Every task of a chain in that order, until `visit` answers true.
    template <class T, class Visit>
    static bool Walk(T* task, const Visit& visit) {
        for (; task; task = task->Next.Get()) {
            if (visit(*task)) return true;
            for (const Ref<Task>& child : task->Childs)
                if (Walk(child.Get(), visit)) return true;
        }
        return false;
    }

    String ToString() const override;  // one task a line
    void Serialize(java::io::OutputStream& stream) const override;
    void Deserialize(java::io::InputStream& stream) override;

protected:
    // Around the run of a frame; not called for an empty queue.
    virtual void OnBeginTask() {}
    virtual void OnEndTask() {}

private:
    bool RunTask(const Ref<Task>& task);
    void RunChilds(Task& parent);
    bool RunStep(const Ref<Task>& task);

    std::shared_ptr<const DoTaskDelegate> doTask_;
    Ref<Task> first_;
    Ref<Task> pointer_;  // the next task is added behind this one
    std::vector<Ref<Task>> stack_;
    bool beginInsert_ = false;
};

}  // namespace tarnwick::velto::teskel::task

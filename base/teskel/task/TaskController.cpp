/*
 * Runs a queue of tasks frame by frame. Update puts the first task through RunTask, which runs its
 * childs and then the handler, and unlinks it once it is finished, so one call can get through
 * several tasks. An empty Id marks a finished task, whether through the handler's finish or
 * through Remove. Running and building meet in pointer_: RunStep sets it to the running task, and
 * Add and BeginChilds start from it.
 */
#include "base/teskel/task/TaskController.h"

#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::task {

using util::StreamUtil;

TaskController::TaskController(DoTaskDelegate method) {
    SetDoTaskMethod(std::move(method));
}

void TaskController::SetDoTaskMethod(DoTaskDelegate method) {
    // The handler may replace itself while it runs.
    doTask_ = method ? std::make_shared<const DoTaskDelegate>(std::move(method)) : nullptr;
}

// ---- One frame

namespace {

// Takes a finished task out of its chain. Its handler may have put others before it, or cleared the queue.
void Unlink(Ref<Task>& head, const Ref<Task>& task) {
    for (Ref<Task>* link = &head; *link; link = &(*link)->Next) {
        if (*link != task) continue;
        *link = Ref<Task>(task->Next);
        return;
    }
}

}  // namespace

void TaskController::Update() {
    if (!first_) return;
    OnBeginTask();
    while (first_) {
        const Ref<Task> task = first_;
        if (!RunTask(task)) break;
        Unlink(first_, task);
    }
    OnEndTask();
}

// Whether the task and all its childs are finished.
bool TaskController::RunTask(const Ref<Task>& task) {
    do {
        // If a task opens its first childs at Frame 0, they run now and the task steps again with
        // Frame 1, all in one frame. A task that finishes with childs open stays until they are
        // gone.
        RunChilds(*task);
    } while (task->Id != ui::Id::Empty && RunStep(task));
    return task->Id == ui::Id::Empty && task->Childs.empty();
}

void TaskController::RunChilds(Task& parent) {
    std::vector<Ref<Task>>& chains = parent.Childs;
    for (size_t i = 0; i < chains.size();) {
        const Ref<Task> task = chains[i];
        if (!RunTask(task)) {
            i++;
            continue;
        }
        // The handler may have shortened the list meanwhile. As i stays put after a finished task,
        // its successor runs in the same frame.
        if (i >= chains.size()) return;
        Unlink(chains[i], task);
        if (!chains[i]) chains.erase(chains.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

// True when the handler opened the task's first childs: they begin in this frame, then the task runs again.
bool TaskController::RunStep(const Ref<Task>& task) {
    pointer_ = task;
    task->Frame++;
    task->Count++;
    task->FrameChecker().Restart();
    if (task->Paint && task->Paint->AutoReset) task->Paint->Reset();

    // Taken before the handler runs, as the answer below is true only when childs appear where
    // none were.
    const bool hadChilds = !task->Childs.empty();
    bool finish = false;
    if (const auto handler = doTask_) {
        try {
            (*handler)(*this, *task, finish);
        } catch (const std::exception&) {
            pointer_ = nullptr;
            util::Log::Info(u"タスクの実行に失敗しました:" + task->ToString() + u" : " +
                            DescribeError(std::current_exception()));
            throw;
        }
    } else {
        finish = true;
    }
    pointer_ = nullptr;
    if (finish) task->Id = ui::Id::Empty;
    return !finish && !hadChilds && !task->Childs.empty();
}

// ---- Building the queue

Ref<Task> TaskController::Add(const Ref<Task>& add) {
    // If the handler of A in the chain A, D adds B and then C, pointer_ moves along and the result
    // is A, B, C, D. A pending BeginInsert goes before all other cases, so it leads to the front
    // of the queue even between BeginChilds and EndChilds.
    if (beginInsert_) {
        beginInsert_ = false;
        if (first_) add->Next = first_;
        first_ = add;
    } else if (!first_) {
        first_ = add;
    } else if (pointer_) {
        add->Next = pointer_->Next;
        pointer_->Next = add;
    } else {
        Last()->Next = add;
    }
    pointer_ = add;
    return add;
}

void TaskController::BeginChilds() {
    if (!first_) Add(New<Task>());
    if (!pointer_) pointer_ = first_;
    BeginChilds(*pointer_);
}

void TaskController::BeginChilds(Task& parent) {
    // Saved before pointer_ moves, so that EndChilds can return to it and pairs can be nested. It
    // may be null; then later tasks go to the end again.
    stack_.push_back(pointer_);
    // The blank head has an empty Id, so it counts as finished and drops out in its first run.
    pointer_ = parent.Childs.emplace_back(New<Task>());
}

void TaskController::EndChilds() {
    if (stack_.empty()) return;
    pointer_ = stack_.back();
    stack_.pop_back();
}

void TaskController::Clear() {
    // A running task stays alive through the references that Update and RunChilds hold; Unlink
    // then doesn't find it and changes nothing.
    first_ = nullptr;
    pointer_ = nullptr;
}

// ---- Questions

Ref<Task> TaskController::Last() const {
    Ref<Task> last = first_;
    while (last && last->Next)
        last = last->Next;
    return last;
}

int32_t TaskController::GetTotal() const {
    int32_t total = 0;
    for (const Task* task = first_.Get(); task; task = task->Next.Get())
        total++;
    return total;
}

Ref<Task> TaskController::Search(int32_t id) const {
    Ref<Task> found;
    Walk(first_.Get(), [&](Task& task) {
        if (task.Id == id) found = RefTo(&task);
        return bool{found};
    });
    return found;
}

Array<Ref<Task>> TaskController::SearchAll(int32_t id) const {
    std::vector<Ref<Task>> found;
    Walk(first_.Get(), [&](Task& task) {
        if (task.Id == id) found.push_back(RefTo(&task));
        return false;
    });
    return Array<Ref<Task>>::Of(found);
}

String TaskController::ToString() const {
    std::u16string text;
    int32_t index = 0;
    for (const Task* task = first_.Get(); task; task = task->Next.Get()) {
        if (index > 0) text += u'\n';
        text += (u"[" + String::Of(index++) + u"] " + task->ToString()).View();
    }
    return String(text);
}

void TaskController::Serialize(java::io::OutputStream& stream) const {
    StreamUtil::WriteBoolean(stream, bool{first_});
    if (first_) first_->Serialize(stream);
}

void TaskController::Deserialize(java::io::InputStream& stream) {
    if (!StreamUtil::ReadBoolean(stream)) return;
    const Ref<Task> head = New<Task>();
    head->Deserialize(stream);
    // Put in place only after the whole record was read; if reading throws, the old queue stays.
    first_ = head;
    pointer_ = nullptr;
}

}  // namespace tarnwick::velto::teskel::task

#include "engine/base/Ref.h"

#include <atomic>

namespace engine::detail {

namespace {
// Blocks stay reachable from here, so that a leak checker knows they are kept on purpose.
struct Block {
    LifeCell cells[1024];
    Block* next = nullptr;
};
std::atomic<Block*> allBlocks{nullptr};

// One free list a thread: worlds on different threads never share an object.
thread_local LifeCell* freeCells = nullptr;
}  // namespace

LifeCell* takeLifeCell() {
    if (!freeCells) {
        Block* block = new Block;
        block->next = allBlocks.load();
        while (!allBlocks.compare_exchange_weak(block->next, block)) {
        }
        for (LifeCell& cell : block->cells) {
            cell.nextFree = freeCells;
            freeCells = &cell;
        }
    }
    LifeCell* cell = freeCells;
    freeCells = cell->nextFree;
    return cell;
}

void giveLifeCell(LifeCell* cell) {
    ++cell->freed;
    cell->nextFree = freeCells;
    freeCells = cell;
}

}  // namespace engine::detail

/*
 * Stores points with their values in a binary tree that halves them at each level, so that a
 * nearest search can skip whole branches. FromData hands pointers to its input to Build, which
 * copies the median point along one axis into a node and goes on with the next axis one level
 * deeper. Search follows the same axes: it takes the position's own side first and enters the
 * other only when something as near could be there. Distances are squared throughout, on both
 * sides of each comparison.
 */
#pragma once

#include <algorithm>
#include <iterator>
#include <memory>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "foundation/Throw.h"
#include "platform/core/Format.h"

namespace Foundation::inline DataStructures {

using namespace Platform;

// A node type passes itself in here, so that its children are full nodes of that type, owned by
// their parent.
template <class Node>
struct BinaryNode {
    std::unique_ptr<Node> Left;
    std::unique_ptr<Node> Right;

    bool IsLeaf() const { return !Left && !Right; }
};

// Walking it gives a node, then all below its right child, then all below its left child.
template <class Node>
class BinaryTree {
  public:
    std::unique_ptr<Node> Root;

    void Clear() { Root.reset(); }

    class Enumerator {
      public:
        // An empty tree needs no special case: Push ignores null, so the walk is at its end at
        // once.
        explicit Enumerator(const Node* root) { Push(root); }

        const Node& operator*() const { return *_open.back(); }
        Enumerator& operator++() {
            const Node* node = _open.back();
            _open.pop_back();
            // The left child goes in first so that the right one lies on top and comes out first.
            // The stack holds plain pointers, so the tree must not change during a walk.
            Push(node->Left.get());
            Push(node->Right.get());
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return _open.empty(); }

      private:
        void Push(const Node* node) {
            if (node) _open.push_back(node);
        }

        std::vector<const Node*> _open;
    };
    Enumerator begin() const { return Enumerator(Root.get()); }
    std::default_sentinel_t end() const { return {}; }
};

template <class T>
struct KDTreeNode : BinaryNode<KDTreeNode<T>> {
    std::vector<float> Position;
    int Axis = 0;  // the coordinate at which it parts what is below it
    T Value;

    std::string ToString() const {
        std::string text;
        for (const float coordinate : Position) text += Format(text.empty() ? "({0}" : ",{0}", coordinate);
        return text.empty() ? "Null" : text + ")";
    }
};

// Points with a value each, built once, that tell which of them is nearest to a position.
template <class T>
class KDTree : public BinaryTree<KDTreeNode<T>> {
  public:
    using Node = KDTreeNode<T>;

    explicit KDTree(int dimensions, std::unique_ptr<Node> root = nullptr)
        : KDTree(dimensions, std::move(root), 0, 0) {
        // The walk needs Root in place, which the constructor delegated to has seen to.
        for (const Node& node : *this) {
            ++_count;
            _leaves += node.IsLeaf();
        }
    }
    KDTree(int dimensions, std::unique_ptr<Node> root, int count, int leaves)
        : _count(count), _dimensions(dimensions), _leaves(leaves) {
        this->Root = std::move(root);
    }

    static KDTree FromData(const std::vector<std::vector<float>>& positions, const std::vector<T>& values) {
        if (positions.empty()) {
            throw ArgumentError("Insufficient points for creating a tree", "positions");
        }
        if (values.size() != positions.size()) {
            throw ArgumentError("Every point needs its value", "values");
        }
        // The leaves start at 0 because Build counts them as it makes them.
        KDTree tree(int(positions.front().size()), nullptr, int(positions.size()), 0);
        std::vector<Point> points;
        for (size_t i = 0; i < positions.size(); ++i) {
            // The first point sets the dimensions. Asking for at least one coordinate refuses an
            // empty first point, with which Build would divide by zero when it picks the axis.
            if (int(positions[i].size()) < std::max(tree._dimensions, 1)) {
                throw ArgumentError("A point lacks coordinates", "positions");
            }
            points.emplace_back(&positions[i], &values[i]);
        }
        tree.Root = tree.Build(points, 0);
        return tree;
    }

    int Count() const { return _count; }
    int Dimensions() const { return _dimensions; }
    int Leaves() const { return _leaves; }

    // None when the position has too few coordinates; more than needed are ignored.
    const Node* CalculateNearestNode(std::span<const float> position) const {
        if (!this->Root || int(position.size()) < _dimensions) return nullptr;
        Nearest nearest{this->Root.get(), CalculateSqrtDistance(this->Root->Position, position)};
        Search(*this->Root, position, nearest);
        return nearest.node;
    }

    // The squared distance: no root is drawn.
    float CalculateSqrtDistance(std::span<const float> a, std::span<const float> b) const {
        float sum = 0;
        for (size_t i = 0; i < size_t(_dimensions); ++i) sum += (a[i] - b[i]) * (a[i] - b[i]);
        return sum;
    }

  private:
    using Point = std::pair<const std::vector<float>*, const T*>;
    struct Nearest {
        const Node* node;
        float distance;
    };

    std::unique_ptr<Node> Build(std::span<Point> points, int depth) {
        if (points.empty()) return nullptr;
        const size_t axis = size_t(depth % _dimensions);
        // Sorted coordinates 1, 4, 6 and 9 give index 2: 6 becomes the node, 1 and 4 go left, 9
        // goes right. Coordinates equal to the node's can end up on either side.
        const size_t middle = points.size() / 2;
        // By selection: where that leaves equal coordinates decides which of two equally near points wins.
        for (auto next = points.begin(); next != points.end(); ++next) {
            std::iter_swap(next, std::ranges::min_element(next, points.end(), {}, [axis](const Point& point) {
                               return (*point.first)[axis];
                           }));
        }
        auto node = std::make_unique<Node>();
        node->Axis = int(axis);
        node->Position = *points[middle].first;
        node->Value = *points[middle].second;
        node->Left = Build(points.first(middle), depth + 1);
        node->Right = Build(points.subspan(middle + 1), depth + 1);
        if (node->IsLeaf()) ++_leaves;
        return node;
    }

    void Search(const Node& node, std::span<const float> position, Nearest& nearest) const {
        const float distance = CalculateSqrtDistance(node.Position, position);
        // Strictly less, so of equally near nodes the first one visited stays.
        if (distance < nearest.distance) nearest = {&node, distance};
        const float gap = position[size_t(node.Axis)] - node.Position[size_t(node.Axis)];
        const Node* near = node.Left.get();
        const Node* far = node.Right.get();
        if (gap > 0) std::swap(near, far);
        if (near) Search(*near, position, nearest);
        // The gap is the least distance to anything on the far side. In one dimension with 1, 4, 6
        // and 9, position 4.5 starts at 2.25 from the root 6; node 4 lowers that to 0.25, so the
        // root's far side with 9 is skipped.
        if (far && gap * gap <= nearest.distance) Search(*far, position, nearest);
    }

    int _count = 0;
    int _dimensions = 0;
    int _leaves = 0;
};

}

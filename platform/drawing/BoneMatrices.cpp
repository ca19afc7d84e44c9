#include "platform/drawing/BoneMatrices.h"

#include <vector>

#include "platform/drawing/Gl.h"
#include "platform/drawing/Mesh.h"

namespace Platform::BoneMatrices {

namespace {

std::vector<Rows> s_rows;
size_t s_sent = 0;
GLuint s_buffer = 0;

}

void Begin() {
    s_rows.clear();
    s_sent = 0;
}

Rows* Add(size_t& place) {
    place = s_rows.size();
    s_rows.resize(place + Mesh::MostBones);
    return &s_rows[place];
}

void Use(size_t place) {
    if (!s_buffer) glGenBuffers(1, &s_buffer);
    if (s_sent < s_rows.size()) {
        s_sent = s_rows.size();
        glBindBuffer(GL_UNIFORM_BUFFER, s_buffer);
        glBufferData(GL_UNIFORM_BUFFER, GLsizeiptr(s_sent * sizeof(Rows)), s_rows.data(), GL_STREAM_DRAW);
    }
    glBindBufferRange(GL_UNIFORM_BUFFER, 0, s_buffer, GLintptr(place * sizeof(Rows)),
                      GLsizeiptr(Mesh::MostBones * sizeof(Rows)));
}

}

#include "platform/drawing/BoneMatrices.h"

#include <vector>

#include "platform/drawing/Gl.h"
#include "platform/drawing/Mesh.h"
#include "platform/drawing/Trace.h"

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

Rows* Add(size_t count, size_t& place) {
    place = s_rows.size();
    // Sixteen matrices end where every device lets the next ones begin.
    s_rows.resize(place + (count + 15) / 16 * 16);
    return &s_rows[place];
}

void Use(size_t place) {
    if (!s_buffer) glGenBuffers(1, &s_buffer);
    if (s_sent < s_rows.size()) {
        s_sent = s_rows.size();
        Gl::Trace::NoteChange();
        // A shader may look at as many as the largest body has, also behind the last ones.
        s_rows.resize(s_sent + Mesh::MostBones);
        glBindBuffer(GL_UNIFORM_BUFFER, s_buffer);
        glBufferData(GL_UNIFORM_BUFFER, GLsizeiptr(s_rows.size() * sizeof(Rows)), s_rows.data(),
                     GL_STREAM_DRAW);
        s_rows.resize(s_sent);
    }
    glBindBufferRange(GL_UNIFORM_BUFFER, 0, s_buffer, GLintptr(place * sizeof(Rows)),
                      GLsizeiptr(Mesh::MostBones * sizeof(Rows)));
}

}

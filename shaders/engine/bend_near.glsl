// A stock that comes up to the eye would fill the picture: there it bends down. Needs the parameter `aimed`, 0 to 1.
void vertex(inout Vertex it) {
    float near = max(0.17 - dot(it.position, eye_forward.xyz), 0.0);
    it.position -= eye_up.xyz * (aimed * 4.5 * near * near);
}

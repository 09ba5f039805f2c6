// The passes of OutlinePostEffect: one blurs the mask along a direction, the other draws the blurred edge.
uniform vec4 _BlurDirection, _OutlineColor;

#pass
void main()
{
    vec2 reach = _BlurDirection.xy * _MainTex_TexelSize.xy * 3.5;
    result = (texture(_MainTex, uv - reach) + texture(_MainTex, uv) + texture(_MainTex, uv + reach)) / 3.0;
}
#pass blend
void main()
{
    float cover = texture(_MainTex, uv).a;
    result = _OutlineColor * smoothstep(0.0, 0.25, min(cover, 1.0 - cover));
}

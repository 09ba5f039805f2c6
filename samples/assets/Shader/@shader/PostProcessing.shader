// The passes of UPostProccessing: three that blur, and the last step with a flat or a volume lookup table.
uniform float _BlurAmount, _BloomAmount, _BloomThreshold, _LutAmount, _Offset, _Vignette;
uniform float _Contrast, _Brightness, _Saturation, _Exposure, _Gamma;
uniform vec4 _Color;
uniform sampler2D _BlurTex, _MaskTex;

vec4 Blurred()
{
    vec4 reach = _MainTex_TexelSize.xyxy * _BlurAmount * vec4(1.0, 1.0, -1.0, 1.0);
    return (texture(_MainTex, uv + reach.xy) + texture(_MainTex, uv - reach.xy) +
            texture(_MainTex, uv + reach.zw) + texture(_MainTex, uv - reach.zw)) / 4.0;
}

vec3 Combined()
{
    vec3 color = texture(_MainTex, uv).rgb;
#ifdef CHROMA
    vec2 shift = vec2(_Offset * _MainTex_TexelSize.x, 0.0);
    color.rb = vec2(texture(_MainTex, uv - shift).r, texture(_MainTex, uv + shift).b);
#endif
#ifdef BLUR
    color = mix(color, texture(_BlurTex, uv).rgb, texture(_MaskTex, uv).r);
#endif
#ifdef BLOOM
    color += texture(_BlurTex, uv).rgb * _Color.rgb * _BloomAmount;
#endif
    return min(color, 1.0);
}

vec4 Finished(vec3 color)
{
#ifdef FILTER
    color = (color - 0.5) * _Contrast + _Brightness;
    color = mix(vec3(dot(color, vec3(0.3, 0.59, 0.11))), color, _Saturation);
    color = pow(max(color * exp2(_Exposure), 0.0), vec3(exp2(-_Gamma)));
#endif
    return vec4(color * (1.0 - _Vignette * dot(uv - 0.5, uv - 0.5)), 1.0);
}

#pass
void main() { result = Blurred(); }
#pass
void main() { result = Blurred(); }
#pass
void main() { result = max(Blurred() - _BloomThreshold, 0.0); }
#pass
uniform sampler2D _LutTex2D;
void main()
{
    vec3 color = Combined();
#ifdef LUT
    float blue = floor(color.b * 240.0 + 0.5);
    vec2 slice = vec2(mod(blue, 16.0), floor(blue / 16.0));
    color = mix(color, texture(_LutTex2D, (slice * 16.0 + color.rg * 15.0 + 0.5) / 256.0).rgb, _LutAmount);
#endif
    result = Finished(color);
}
#pass
uniform mediump sampler3D _LutTex3D;
void main()
{
    vec3 color = Combined();
#ifdef LUT
    color = mix(color, texture(_LutTex3D, (color * 15.0 + 0.5) / 16.0).rgb, _LutAmount);
#endif
    result = Finished(color);
}

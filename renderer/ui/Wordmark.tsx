/** The product's name with its two eyes. */
export function Wordmark({
  height = 18,
  color = "currentColor",
  eyes = color,
  pupils = "var(--canvas)",
}: {
  /**
   * The width follows from the 490 by 330 view box: a height of 18 gives about 26.7.
   */
  height?: number;
  color?: string;
  /**
   * Falls back to color, which must therefore stand before it in the parameters.
   */
  eyes?: string;
  pupils?: string;
}) {
  // The pupil sits 6.5 to the right of its eye's centre and 8 above it: for the eye at 202, 74
  // that is 208.5, 66.
  return (
    <svg
      role="img"
      aria-label="Mivo"
      viewBox="0 0 490 330"
      width={(height * 490) / 330}
      height={height}
    >
      <g fill="none" stroke={color} strokeWidth="44" strokeLinecap="round" strokeLinejoin="round">
        <path d="M24 306V152L83 238L142 152V306M202 152V306M262 152L306 306L350 152" />
        <circle cx="424" cy="262" r="44" />
      </g>
      {[202, 280].map((x) => (
        <g key={x}>
          <ellipse cx={x} cy="74" rx="25" ry="31" fill={eyes} />
          <circle cx={x + 6.5} cy="66" r="10" fill={pupils} />
        </g>
      ))}
    </svg>
  );
}

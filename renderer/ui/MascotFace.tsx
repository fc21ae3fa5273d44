import { useEffect, useRef, useState } from "react";
import "./MascotFace.css";

/** How far the pupils stand from the middle of the eyes, in the drawing's own units. */
const MASCOT_GAZES = {
  rest: [11, -14],
  watch: [22, 4],
  ready: [18, 22],
} as const;

const BLINK_MS = 160;

/** Mivo's face. It looks at what is going on, and blinks once whenever `blink` changes. */
export function MascotFace({
  size = 22,
  gaze = "rest",
  blink = 0,
}: {
  size?: number;
  gaze?: keyof typeof MASCOT_GAZES;
  blink?: number;
}) {
  const seen = useRef(blink);
  const [blinking, setBlinking] = useState(false);
  useEffect(() => {
    if (blink === seen.current) return;
    seen.current = blink;
    setBlinking(true);
    const opens = setTimeout(() => setBlinking(false), BLINK_MS);
    return () => clearTimeout(opens);
  }, [blink]);

  const [x, y] = MASCOT_GAZES[gaze];
  return (
    <svg
      className="mascotFace"
      viewBox="0 0 512 512"
      width={size}
      height={size}
      aria-hidden
      data-gaze={gaze}
      {...(blinking && { "data-blinking": "" })}
    >
      <rect width="512" height="512" rx="115" />
      {[188.6, 323.4].map((eye) => (
        <g key={eye}>
          <ellipse cx={eye} cy="104.9" rx="46" ry="56" />
          <circle cx={eye} cy="104.9" r="20" style={{ translate: `${x}px ${y}px` }} />
        </g>
      ))}
      <path d="M188.6 218.9V322.5M323.4 218.9V350.1Q323.4 422.7 268.1 422.7" />
    </svg>
  );
}

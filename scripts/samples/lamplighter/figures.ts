import { at, blur, type Paints, repeat } from "../drawing.ts";

/** The lamplighter and what he works with. */

const COAT = "#dd9a35";
const COAT_DARK = "#8a4d22";
const HAT = "#141a2e";
const SKIN = "#f0b890";
const HAIR = "#fbf4e6";
const RED = "#c8452f";

/** A ladder of this height, standing at zero. */
export const ladder = (height: number, width = 24): string => {
  const rungs = Math.floor(height / 16);
  return `<g stroke="#8f5f3a" stroke-linecap="round"><path d="M${-width / 2} 0V${-height}M${width / 2} 0V${-height}" stroke-width="4"/><path d="${repeat(rungs, (n) => `M${-width / 2} ${-10 - n * 16}H${width / 2}`)}" stroke-width="3"/></g><path d="M${-width / 2 - 1} 0V${-height}" stroke="#ffcf8d" stroke-width="1" opacity=".6"/>`;
};

/** The pole with the flame, from his hand up. */
export const pole = (paints: Paints, length: number, lit = true): string =>
  `<path d="M0 0V${-length}" stroke="#5b3b28" stroke-width="3.500" stroke-linecap="round"/>` +
  (lit
    ? `<circle cy="${-length - 6}" r="26" fill="${paints.glow("#ffcf7a")}"/><path d="M-4 ${-length - 2}C-6 ${-length - 9} -1 ${-length - 11} 0 ${-length - 18} 3 ${-length - 11} 6 ${-length - 8} 4 ${-length - 2} 2 ${-length + 1} -2 ${-length + 1}-4 ${-length - 2}Z" fill="#fff0b8"/>`
    : "");

/** Seen from the side, looking to the right; 155 high with his hat, feet at zero. */
export const man = ({
  arm = "M6-84C18-76 26-70 32-74",
  tilt = 0,
}: {
  /** From the shoulder to the hand. */
  arm?: string;
  /** How far his head is turned, in degrees. */
  tilt?: number;
} = {}): string =>
  `<path d="M-12-24L-18-3M8-24L14-3" stroke="${HAT}" stroke-width="9"/><path d="M-26 0C-26-6-18-8-11-6V0ZM8 0V-6C15-8 25-6 25 0Z" fill="#0c1020"/>` +
  `<path d="M0-100C16-100 22-88 25-70L34-20C14-12-14-12-32-20L-22-72C-18-90-12-100 0-100Z" fill="${COAT}"/><path d="M-12-96C-20-80-18-40-14-15-22-16-28-18-32-20L-22-72C-19-86-16-92-12-96Z" fill="${COAT_DARK}" opacity=".75"/><path d="M25-70L34-20 30-18.500 20-78Z" fill="#ffe2a0" opacity=".8"/>` +
  at(0, -98, at(0, 98, head), 1, tilt) +
  `<path d="M-12-100C-4-92 12-92 18-98L20-89C10-82-8-82-16-90Z" fill="${RED}"/><path d="M-14-95C-26-92-34-84-44-86-40-78-24-78-13-86Z" fill="#a8321f"/>` +
  `<path d="${arm}" fill="none" stroke="${COAT_DARK}" stroke-width="11" stroke-linecap="round" stroke-linejoin="round"/>`;

const head =
  `<circle cx="4" cy="-112" r="16" fill="${SKIN}"/><circle cx="20" cy="-111" r="6" fill="#e89a78"/><path d="M6-106C12-108 22-104 24-98 16-94 4-96 0-101Z" fill="${HAIR}"/><path d="M-13-116C-14-104-8-98-2-100-2-110-4-116-6-122Z" fill="${HAIR}"/><circle cx="11" cy="-115" r="5" fill="#fff" stroke="#2a2033" stroke-width="1.600"/><path d="M6-115H-4" stroke="#2a2033" stroke-width="1.600"/><circle cx="12.500" cy="-115" r="1.800" fill="${HAT}"/>` +
  `<path d="M-18-122C-8-127 16-127 27-121L26-117C14-122-8-122-18-118Z" fill="${HAT}"/><path d="M-11-124L-14-154C-6-158 14-158 21-153L18-123C8-126-2-126-11-124Z" fill="${HAT}"/><path d="M-14-154C-6-158 14-158 21-153L18.500-130" fill="none" stroke="#8fb3e0" stroke-width="1.300" opacity=".55"/><path d="M-11.500-130C-2-133 10-133 19-129L18.500-123C8-126-2-126-11-124Z" fill="${RED}"/>`;

/** His face up close, seen from the front, the middle of it at zero; 200 wide with his hat. */
export const face = (
  /** What is drawn where each eye is, with the eye at zero. */
  eyes: string,
  wears: string,
): string =>
  `<path d="M-150 330C-146 190-90 118-30 106H30C90 118 146 190 150 330Z" fill="${COAT}"/><path d="M-150 330C-146 190-90 118-30 106-80 150-96 240-92 330Z" fill="${COAT_DARK}" opacity=".7"/>` +
  `<path d="M-74 96C-40 130 40 130 74 96L84 132C46 168-46 168-84 132Z" fill="${RED}"/><path d="M-80 118C-44 150 44 150 80 118" fill="none" stroke="#8f2a1b" stroke-width="4" opacity=".6"/>` +
  `<path d="M-78-30C-94-20-92 30-66 58-50 40-56-10-58-36ZM78-30C94-20 92 30 66 58 50 40 56-10 58-36Z" fill="${HAIR}"/>` +
  `<path d="M0-78C48-78 72-44 72-2 72 56 42 108 0 108-42 108-72 56-72-2-72-44-48-78 0-78Z" fill="${SKIN}"/><path d="M-72-2C-72-44-48-78 0-78-40-60-50-30-48 10-46 56-26 96 0 108-42 108-72 56-72-2Z" fill="#a8603f" opacity=".35"/>` +
  `<path d="M-52-36Q-34-52-14-42M52-40Q34-58 14-46" fill="none" stroke="${HAIR}" stroke-width="10" stroke-linecap="round"/>` +
  at(-32, -4, eyes) +
  at(32, -4, eyes) +
  `<path d="M-7-6Q0-12 7-6" fill="none" stroke="#2a2033" stroke-width="4"/>` +
  `<path d="M0 44C16 32 44 36 62 62 46 76 18 76 0 62-18 76-46 76-62 62-44 36-16 32 0 44Z" fill="${HAIR}"/><path d="M-48 62C-34 68-14 66 0 56 14 66 34 68 48 62" fill="none" stroke="#d9cbb4" stroke-width="3"/>` +
  `<ellipse cy="30" rx="19" ry="17" fill="#e58c6c"/><ellipse cx="-5" cy="24" rx="6" ry="4" fill="#fff" opacity=".4"/>` +
  wears;

/** On his head: out at night, and in bed. */
export const TOP_HAT = `<path d="M-104-66C-60-92 60-92 104-66 98-50 56-66 0-66-56-66-98-50-104-66Z" fill="${HAT}"/><path d="M-64-74L-74-190C-40-204 40-204 74-190L64-74C30-84-30-84-64-74Z" fill="${HAT}"/><path d="M-66-98C-30-108 30-108 66-98L64-74C30-84-30-84-64-74Z" fill="${RED}"/><path d="M60-76L70-186" stroke="#8fb3e0" stroke-width="3" opacity=".35" ${blur(1)}/>`;

export const NIGHTCAP = `<path d="M-80-52C-70-104-30-136 20-132 80-126 124-84 140-20 100-50 60-66 0-66-40-66-66-60-80-52Z" fill="#7fa6c9"/><path d="M-40-112L-26-66M4-131L12-66M52-122L50-60M92-92L84-50" stroke="#dfeaf4" stroke-width="7" opacity=".7"/><path d="M-86-46C-50-74 50-74 86-46L82-28C46-54-46-54-82-28Z" fill="#f4f7fa"/><circle cx="142" cy="-8" r="17" fill="#f4f7fa"/>`;

/** Round glasses that show what he looks at. */
export const glass = (shown: string): string =>
  `<clipPath id="glass"><circle r="25"/></clipPath><g clip-path="url(#glass)">${shown}</g><circle r="25" fill="none" stroke="#2a2033" stroke-width="5"/><path d="M-16-12A20 20 0 0 1-4-20" fill="none" stroke="#fff" stroke-width="3" opacity=".7" stroke-linecap="round"/>`;

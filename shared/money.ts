/** The roundings of US dollars. Each has its own place; nothing else in the system rounds money. */

/** To a hundredth of a cent: the estimate of one take, and the sums kept in a spend record. */
export const round = (usd: number): number => Math.round(usd * 1e4) / 1e4;

/** Up to a hundredth of a cent: the price of re-voicing a clip. */
export const roundUp = (usd: number): number => Math.ceil(usd * 1e4) / 1e4;

/** Up to the whole cent: a price. The slack keeps 0.1 + 0.2 from costing a cent more. */
export const upToCents = (usd: number): number => Math.max(0, Math.ceil(usd * 100 - 1e-9)) / 100;

/** A spent amount as shown: a positive amount under a cent stays as it is. */
export const shownUsd = (usd: number): number => (usd > 0 && usd < 0.01 ? usd : upToCents(usd));

/** A held amount as shown. */
export const shownHeld = (usd: number): number =>
  usd > 0 && Number.isFinite(usd) ? upToCents(usd) : 0;

/** A token rate, up to a millionth of a millionth of a dollar. */
export const ceilRate = (usdPerToken: number): number =>
  Math.max(0, Math.ceil(usdPerToken * 1e12 - 1e-6)) / 1e12;

/** A token rate as a price cap names it: dollars per million tokens, to a millionth. */
export const perMillion = (usdPerToken: number): number => Math.round(usdPerToken * 1e12) / 1e6;

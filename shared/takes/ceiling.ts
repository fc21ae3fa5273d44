/** Whether an episode that spent so much can pay a price. Without a ceiling or a price nothing is passed. */
export const withinCeiling = (
  ceiling: number | null | undefined,
  spent: number,
  price: number | null | undefined,
): boolean => ceiling == null || price == null || spent + price <= ceiling + 1e-9;

/** What the host tells this script alone: it stands in the scope around it, out of the page's reach. */
declare const mivoHost: {
  /** Opens main's doors to this window. */
  readonly secret: string;
  /** The application's own schemes, as "tarn:". */
  readonly schemes: readonly string[];
};

export const { secret, schemes } = mivoHost;

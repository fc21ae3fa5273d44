/** The ground of every window, there before anything is drawn. `theme.css` names it for the page. */
export const CANVAS = "#17140f";

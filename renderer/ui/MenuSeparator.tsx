/*
 * Draws the line between menu items, styled by the menu's stylesheet.
 */
import "./Menu.css";

export const MenuSeparator = () => <hr className="menuSeparator" />;

import "./Alive.css";

/** A dot that says: at work. */
export const Alive = () => <i className="alive" />;

import "./NewsDot.css";

/** Beside what is new to the creator. */
export const NewsDot = () => <i className="newsDot" />;

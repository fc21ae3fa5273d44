import "./NewNoteDot.css";

/** Beside what leads to an answer of the maker's that was not read yet. */
export const NewNoteDot = () => <i className="newNoteDot" />;

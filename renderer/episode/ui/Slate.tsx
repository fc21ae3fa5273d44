import "./Slate.css";

/** A shot's number, in the corner of its frame. */
export const Slate = ({ n }: { n: number }) => <span className="slate">{n}</span>;

import { CheckIcon } from "./icons.ts";
import "./checkMark.css";

/** What is done, beside the words that say so. */
export const CHECK_MARK = <CheckIcon className="checkMark" />;

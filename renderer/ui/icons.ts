/** The icons, named for what they say. The theme draws them all in one size and weight. */
export { default as UndoIcon } from "lucide-react/icons/undo-2";

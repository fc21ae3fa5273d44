import { type ComponentProps, type DragEvent, useState } from "react";
import { useWords } from "../app/words.ts";
import { joinClasses } from "../ui/classes.ts";
import "./DropFolder.css";

type DropFolderProps = Omit<ComponentProps<"div">, "onDrop"> & {
  /** Told the path of what was dropped; of several things, the first one's. */
  onDrop: (path: string) => void;
};

const bringsFiles = ({ dataTransfer }: DragEvent): boolean => dataTransfer.types.includes("Files");

/** A screen that a folder can be dropped on. */
export function DropFolder({ onDrop, className, children, ...attributes }: DropFolderProps) {
  const t = useWords();
  const [dragging, setDragging] = useState(false);

  async function drop(event: DragEvent): Promise<void> {
    setDragging(false);
    // The event holds it only until it is handled.
    const [file] = event.dataTransfer.files;
    if (!file) return;
    event.preventDefault();
    const path = await mivo.pathForFile(file);
    if (path) onDrop(path);
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keyboard has "Open a folder…".
    <div
      {...attributes}
      className={joinClasses("dropFolder", className)}
      onDragOver={(event) => {
        if (!bringsFiles(event)) return;
        event.preventDefault();
        event.dataTransfer.dropEffect = "copy";
        setDragging(true);
      }}
      onDragLeave={({ currentTarget, relatedTarget }) => {
        if (!(relatedTarget instanceof Node && currentTarget.contains(relatedTarget))) {
          setDragging(false);
        }
      }}
      onDrop={drop}
    >
      {children}
      {dragging && <p className="dropFolder-here">{t("show:welcome.drop")}</p>}
    </div>
  );
}

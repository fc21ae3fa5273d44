/*
 * Draws a page with a dialog over it, for `Dialog.test.ts` to drive. `Offer` is the page and owns
 * whether the dialog is open; `Update` is the dialog, which only asks to be closed through its
 * callbacks, and which can open a menu and a second dialog of its own. The page counts the presses
 * that reach it, to show whether one leaks out of the dialog.
 */
import { useRef, useState } from "react";
import { drawings } from "../gallery/drawings.ts";
import { Dialog } from "./Dialog.tsx";
import { IconButton } from "./IconButton.tsx";
import { CloseIcon } from "./icons.ts";
import { Menu } from "./Menu.tsx";
import { MenuItem } from "./MenuItem.tsx";
import { Press } from "./Press.tsx";

/** A show that is offered an update: it may be put off, taken from an episode on, or refused for good. */
function Offer() {
  const [offered, setOffered] = useState(true);
  const [open, setOpen] = useState(false);
  const [presses, setPresses] = useState(0);
  // Where the focus goes when the button that opened the dialog is gone; `tabIndex={-1}` lets a
  // script focus the heading.
  const title = useRef<HTMLHeadingElement>(null);
  const close = () => setOpen(false);
  // Takes the opening button away together with the dialog, so the focus cannot simply go back to
  // it.
  const refuse = () => {
    setOffered(false);
    close();
  };
  // The dialog is a child of the section in React's tree, so a press in it would bubble up to this
  // counter unless something stopped it.
  return (
    // biome-ignore lint/a11y: it only counts the presses that reach it.
    <section onClick={() => setPresses(presses + 1)} style={{ padding: 80 }}>
      <h1 ref={title} tabIndex={-1}>
        Last Boat Home
      </h1>
      <output>{presses}</output>
      {offered && <Press onClick={() => setOpen(true)}>What is new</Press>}
      <Press look="go">Write episode 3</Press>
      {open && <Update onClose={close} onRefuse={refuse} restore={() => title.current} />}
    </section>
  );
}

/**
 * Stays drawn for as long as its parent draws it.
 */
function Update({
  onClose,
  onRefuse,
  restore,
}: {
  onClose: () => void;
  onRefuse: () => void;
  restore: () => HTMLElement | null;
}) {
  // Separate from `asks`: the menu and the second dialog open and close without touching each
  // other or the dialog under them.
  const [menu, setMenu] = useState(false);
  const [asks, setAsks] = useState(false);
  // The menu is anchored to this button, and the tests expect the focus back on it once the menu
  // closes.
  const from = useRef<HTMLButtonElement>(null);
  return (
    <Dialog labelledBy="update" onCancel={onClose} restore={restore}>
      <header>
        <h2 id="update">Studio has an update</h2>
        <IconButton label="Close" dim onClick={onClose}>
          <CloseIcon />
        </IconButton>
      </header>
      <div>
        Episodes already written keep their crew. “Use the show’s crew” on one moves it over.
      </div>
      <footer>
        <Press look="quiet" onClick={onRefuse}>
          Never
        </Press>
        <Press look="quiet" ref={from} onClick={() => setMenu(!menu)}>
          From…
        </Press>
        <Press onClick={() => setAsks(true)}>Update from the next episode</Press>
      </footer>
      {menu && (
        <Menu anchor={from} label="From" layer="dialog" onClose={() => setMenu(false)}>
          {["Episode 3", "Episode 4", "Season 2"].map((name, index) => (
            <MenuItem key={name} checked={index === 1} onSelect={() => setMenu(false)}>
              {name}
            </MenuItem>
          ))}
        </Menu>
      )}
      {asks && (
        <Dialog label="Sure?" surface="popover" onCancel={() => setAsks(false)}>
          <footer>
            <Press onClick={() => setAsks(false)}>Yes</Press>
          </footer>
        </Dialog>
      )}
    </Dialog>
  );
}

/**
 * `offer` can be opened and closed. `update` shows the dialog alone, and its callbacks do nothing,
 * so it stays open.
 */
export default drawings(import.meta.url, {
  offer: () => <Offer />,
  update: () => <Update onClose={() => {}} onRefuse={() => {}} restore={() => null} />,
});

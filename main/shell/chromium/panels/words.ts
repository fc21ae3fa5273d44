/** The panels' own words; everything else they show comes from whoever opens them. */
export type PanelLanguage = "en" | "fr";

/** For a language's tag, as "fr-CA". */
export const panelLanguage = (tag: string): PanelLanguage => (/^fr\b/i.test(tag) ? "fr" : "en");

/**
 * Not marked as const, so that each value has the type string; literal types would refuse every
 * translation.
 */
const EN = {
  ok: "OK",
  cancel: "Cancel",
  open: "Open",
  choose: "Choose",
  save: "Save",
  newFolder: "New folder",
  create: "Create",
  folderName: "Name of the new folder",
  saveAs: "Save as",
  name: "Name",
  modified: "Modified",
  size: "Size",
  places: "Places",
  home: "Home",
  documents: "Documents",
  downloads: "Downloads",
  videos: "Videos",
  computer: "Computer",
  up: "Up one folder",
  noFolders: "There is no folder in here.",
  noFiles: "There is nothing to choose in this folder.",
  unreadable: "This folder can’t be read.",
  notCreated: "No folder was made: this folder can’t be written.",
  folderTaken: "No folder was made: something here already has this name.",
  badName: "A name can’t hold a slash.",
  folderInTheWay: "A folder here already has this name. Choose another name.",
  replace: "Replace",
  // A function, because the place of the name in the sentence differs by language. The name goes
  // in as it stands.
  replaceQuestion: (name: string) => `“${name}” is already here. Replace it?`,
  replaceDetail: "What it holds now is lost.",
  menu: "Menu",
};

/**
 * Makes the English table the model: a key added there must be added to the other language before
 * this compiles.
 */
export type PanelWords = typeof EN;

/**
 * The annotation reports a missing or misspelt key here, where the translation is written.
 */
const FR: PanelWords = {
  ok: "OK",
  cancel: "Annuler",
  open: "Ouvrir",
  choose: "Choisir",
  save: "Enregistrer",
  newFolder: "Nouveau dossier",
  create: "Créer",
  folderName: "Nom du nouveau dossier",
  saveAs: "Enregistrer sous",
  name: "Nom",
  modified: "Modifié",
  size: "Taille",
  places: "Lieux",
  home: "Dossier personnel",
  documents: "Documents",
  downloads: "Téléchargements",
  videos: "Vidéos",
  computer: "Ordinateur",
  up: "Dossier parent",
  noFolders: "Il n’y a pas de dossier ici.",
  noFiles: "Il n’y a rien à choisir dans ce dossier.",
  unreadable: "Impossible de lire ce dossier.",
  notCreated: "Aucun dossier n’a été créé\u00a0: impossible d’écrire ici.",
  folderTaken: "Aucun dossier n’a été créé\u00a0: ce nom est déjà pris ici.",
  badName: "Un nom ne peut pas contenir de barre oblique.",
  folderInTheWay: "Un dossier porte déjà ce nom ici. Choisissez un autre nom.",
  replace: "Remplacer",
  // The no-break spaces keep the quotation marks and the question mark on the same line as the
  // word they belong to. They are written as escapes because they look like plain spaces in an
  // editor.
  replaceQuestion: (name) => `«\u00a0${name}\u00a0» existe déjà ici. Le remplacer\u202f?`,
  replaceDetail: "Son contenu actuel sera perdu.",
  menu: "Menu",
};

/**
 * Holds a table for each language that panelLanguage can return, so a lookup needs no fallback:
 * "fr-CA" leads to the French one, "de" to the English one.
 */
export const PANEL_WORDS: Readonly<Record<PanelLanguage, PanelWords>> = { en: EN, fr: FR };

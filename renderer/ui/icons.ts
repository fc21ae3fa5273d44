/** The icons, named for what they say. The theme draws them all in one size and weight. */

export { default as LeadsToIcon } from "lucide-react/icons/arrow-right";
export { default as HeardIcon } from "lucide-react/icons/audio-lines";
export { default as CheckIcon } from "lucide-react/icons/check";
export { default as OpensIcon } from "lucide-react/icons/chevron-down";
export { default as BackIcon } from "lucide-react/icons/chevron-left";
export { default as CommandIcon } from "lucide-react/icons/command";
export { default as ActionsIcon } from "lucide-react/icons/ellipsis";
export { default as FilmIcon } from "lucide-react/icons/film";
export { default as FolderIcon } from "lucide-react/icons/folder";
export { default as PictureIcon } from "lucide-react/icons/image";
export { default as InfoIcon } from "lucide-react/icons/info";
export { default as PlaceIcon } from "lucide-react/icons/map-pin";
export { default as FeedbackIcon } from "lucide-react/icons/message-square";
export { default as LessIcon } from "lucide-react/icons/minus";
export { default as SoundIcon } from "lucide-react/icons/music";
export { default as PauseIcon } from "lucide-react/icons/pause";
export { default as PlayIcon } from "lucide-react/icons/play";
export { default as MoreIcon } from "lucide-react/icons/plus";
export { default as SettingsIcon } from "lucide-react/icons/sliders-horizontal";
export { default as CautionIcon } from "lucide-react/icons/triangle-alert";
export { default as UndoIcon } from "lucide-react/icons/undo-2";
export { default as PersonIcon } from "lucide-react/icons/user";
export { default as CameraIcon } from "lucide-react/icons/video";
export { default as UnmutedIcon } from "lucide-react/icons/volume-2";
export { default as MutedIcon } from "lucide-react/icons/volume-x";
export { default as CloseIcon } from "lucide-react/icons/x";

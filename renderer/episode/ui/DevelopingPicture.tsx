import { PosterImage } from "./PosterImage.tsx";
import "./DevelopingPicture.css";

/** In the frame of a picture that is being made: the show's look, out of focus. */
export const DevelopingPicture = ({ look }: { look: string | undefined }) => (
  <div className="developingPicture">{look && <PosterImage path={look} />}</div>
);

/** The file that the gallery is built for. */
declare module "gallery:drawings" {
  const drawings: import("./drawings.ts").Drawings;
  export default drawings;
}

/** What a drawing within `<Desk>` talks to. */
declare const desk: import("../app/bridge.fixture.ts").FakeBridge;

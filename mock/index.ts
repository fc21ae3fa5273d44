import { startMock } from "./server.ts";

/** `npm run mock`: the services for whoever has no account. Jobs and texts take a while, as the real ones do. */

const port = Number(process.env.MIVO_MOCK_PORT ?? 4173);
const { origin } = await startMock({ port, workMs: 8_000, paceMs: 15 });
console.log(`The stand-in for the providers answers at ${origin}; any key will do.
To run Mivo on it: MIVO_MOCK_PROVIDERS=${origin} npm start`);

import { startMock } from "./server.ts";

/** `npm run mock`: the services for whoever has no account. Jobs and texts take a while, as the real ones do. */

const PORT = 4780;

try {
  const { origin } = await startMock({ port: PORT, workMs: 8_000, paceMs: 15 });
  console.log(`The stand-in for the providers answers at ${origin}; any key will do.
To run Mivo on it: MIVO_MOCK_PROVIDERS=${origin} npm start`);
} catch (error) {
  console.error(`The stand-in could not start on port ${PORT}: does it run already?`, error);
  process.exitCode = 1;
}

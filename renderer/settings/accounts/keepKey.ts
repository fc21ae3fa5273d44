import type { ProviderInfo } from "../../../shared/connections.ts";
import type { ProviderId } from "../../../shared/records.ts";
import { connectionProblemWords, providerConnected } from "../../app/connection.ts";
import { useStore } from "../../app/store.tsx";
import { useIsShown } from "../../ui/useIsShown.ts";
import { bridgeErrorText } from "../../ui/wording/refusals.ts";

/**
 * For the forms that take a key: has main keep it and try it. What went wrong is theirs to tell, or a toast's where their
 * sheet was closed meanwhile.
 */
export function useKeepKey(id: ProviderId): (key: string) => Promise<ProviderInfo> {
  const { info, refreshProviders, toast } = useStore();
  const isShown = useIsShown();
  return async (key) => {
    try {
      const tested = await mivo.setKey(id, key.trim());
      await refreshProviders();
      if (!isShown() && !providerConnected(tested)) {
        toast(connectionProblemWords(tested, info.hideAccount), "caution");
      }
      return tested;
    } catch (error) {
      if (!isShown()) toast(bridgeErrorText(error), "error");
      throw error;
    }
  };
}

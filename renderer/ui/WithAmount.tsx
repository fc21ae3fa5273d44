import "./PriceChip.css";

/** A sentence with its amounts, which are given in their order, in the type of figures. */
export function WithAmount({ text, amount }: { text: string; amount: string | readonly string[] }) {
  const [first = "", ...others] = [amount].flat();
  const at = text.indexOf(first);
  if (first === "" || at < 0) return text;
  return (
    <>
      {text.slice(0, at)}
      <span className="price">{first}</span>
      <WithAmount text={text.slice(at + first.length)} amount={others} />
    </>
  );
}

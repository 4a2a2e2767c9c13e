"""Learns the small net that reads a second time what the table of weights isn't sure of (main/privacy/nameNet.ts), and writes
data/net.br. `npm run names` must have written its lessons before. Needs numpy and PyTorch; takes half an hour.

`net.py further` goes on from data/net.br instead, and takes two minutes: it learns the further texts beside some of the old ones, and
becomes a mean of what it was and what it is then, so that it forgets little."""

import json
import pathlib
import subprocess
import sys

import numpy as np
import torch
from torch import nn
from torch.nn import functional

PROJECT = pathlib.Path(__file__).parents[2]
LESSONS = PROJECT / "out/names"

LABELS = 7
WORD_PLACES = 512
# So many numbers describe a character, its word, the pair that it begins, and each character in the layers.
CHARACTER, WORD, PAIR, WIDTH = 64, 16, 24, 96
# The first layer sees so many characters before and behind, and each further one goes so far beyond them.
REACH, DISTANCES = 2, [1, 2, 4, 1]
# What stands less often is like any other unknown character.
LEAST_SEEN = 8
# The pairs that stand most often.
PAIRS = 60_000
# Texts are learnt from in pieces.
PIECE, OVERLAP, BATCH = 256, 32, 64
ROUNDS, STEP, DROPPED = 2, 3e-3, 0.12
# Of the old texts so many times as many, and how much the new net counts.
OLD_SHARE, FURTHER_STEP, NEW_SHARE = 5, 8e-4, 0.75
# What one is in the file: its numbers have 16 bits, and so have those of the layers.
WEIGHT_UNIT, LAYER_UNIT = 1024, 256


class Net(nn.Module):
    def __init__(self, characters, pairs):
        super().__init__()
        self.characters = nn.Embedding(characters, CHARACTER)
        self.words = nn.Embedding(WORD_PLACES, WORD)
        # The first is any that is not known.
        self.pairs = nn.Embedding(pairs + 1, PAIR)
        self.first = nn.Conv1d(CHARACTER + WORD + PAIR, WIDTH, 2 * REACH + 1, padding=REACH)
        self.layers = nn.ModuleList(nn.Conv1d(WIDTH, WIDTH, 3, padding=far, dilation=far) for far in DISTANCES)
        self.last = nn.Linear(WIDTH, LABELS)
        sizes = {self.characters: 0.5, self.words: 0.5, self.pairs: 0.1, self.last: 0.1}
        for part, size in [*sizes.items(), *((layer, 0.8 * (3 * WIDTH) ** -0.5) for layer in self.layers)]:
            nn.init.normal_(part.weight, std=size)
        for layer in self.layers:
            nn.init.zeros_(layer.bias)

    def forward(self, batch):
        """Beside the text nothing stands, and nothing speaks for anything."""
        characters, words, _, pairs = batch.unbind(-1)
        inside = (characters > 0).float()[:, None]
        seen = torch.cat([self.characters(characters), self.words(words), self.pairs(pairs)], -1)
        layer = functional.dropout(seen.transpose(1, 2) * inside, DROPPED, self.training)
        layer = functional.relu(self.first(layer)) * inside
        for beside in self.layers:
            layer = functional.relu(layer + beside(layer)) * inside
        return self.last(functional.dropout(layer.transpose(1, 2), DROPPED, self.training))


def read_texts(name):
    """For each character its code, the place in its word, its label, and its code with the next one's."""
    rows = np.fromfile(LESSONS / f"{name}.bin", np.uint16).reshape(-1, 3).astype(np.int64)
    ends = np.flatnonzero(rows[:, 0] == 0)
    following = np.append(rows[1:, 0], 0)
    return np.column_stack([rows, (rows[:, 0] << 16) + following]), list(zip([0, *(ends[:-1] + 1)], ends))


def count_known(rows):
    """The characters and the pairs that the net gets to know, by their codes."""
    counts = np.bincount(rows[:, 0], minlength=1 << 16)
    counts[0] = 0
    pairs, times = np.unique(rows[:, 3], return_counts=True)
    return np.flatnonzero(counts >= LEAST_SEEN), np.sort(pairs[np.argsort(-times)[:PAIRS]])


def number(rows, codes, pairs):
    """0 is what stands beside the text, and 1 an unknown character. An unknown pair is 0."""
    numbers = np.ones(1 << 16, np.int64)
    numbers[codes] = np.arange(len(codes)) + 2
    numbers[0] = 0
    places = np.minimum(np.searchsorted(pairs, rows[:, 3]), len(pairs) - 1)
    rows[:, 0] = numbers[rows[:, 0]]
    rows[:, 3] = np.where(pairs[places] == rows[:, 3], places + 1, 0)


def cut(spans):
    """The pieces of all texts, and how much of each has been in the piece before."""
    for start, end in spans:
        for at in range(start, end, PIECE - OVERLAP):
            yield at, min(end, at + PIECE), 0 if at == start else OVERLAP // 2
            if at + PIECE >= end:
                break


def batches(rows, pieces, random):
    """Pieces of about the same length together."""
    order = sorted(pieces, key=lambda piece: piece[1] - piece[0] + random.random() * 30)
    groups = [order[at : at + BATCH] for at in range(0, len(order), BATCH)]
    random.shuffle(groups)
    for group in groups:
        batch = np.zeros((BATCH, max(end - start for start, end, _ in group), 4), np.int64)
        counts = np.zeros(batch.shape[:2], np.float32)
        for index, (start, end, seen) in enumerate(group):
            batch[index, : end - start] = rows[start:end]
            counts[index, seen : end - start] = 1
        yield torch.from_numpy(batch), torch.from_numpy(counts)


def learn(net, rows, pieces, rounds=ROUNDS, step=STEP):
    random = np.random.default_rng(1)
    steps = rounds * -(-len(pieces) // BATCH)
    optimizer = torch.optim.AdamW(net.parameters(), weight_decay=1e-3)
    schedule = torch.optim.lr_scheduler.OneCycleLR(optimizer, step, total_steps=steps + 1)
    done, mean = 0, 0
    for _ in range(rounds):
        for batch, counts in batches(rows, pieces, random):
            shares = functional.log_softmax(net(batch), -1)
            error = -(shares.gather(-1, batch[..., 2:3])[..., 0] * counts).sum() / counts.sum()
            optimizer.zero_grad()
            error.backward()
            nn.utils.clip_grad_norm_(net.parameters(), 1)
            optimizer.step()
            schedule.step()
            done, mean = done + 1, mean * 0.99 + error.item() * 0.01
            if done % 500 == 0:
                print(f"{done} of {steps} steps, error {mean:.4f}", flush=True)


@torch.no_grad()
def measure(net, rows, spans):
    """How many names are seen as such, and how many other runs of characters are taken for one."""
    net.eval()
    names = found = mistaken = 0
    for batch, _ in batches(rows, list(cut(spans)), np.random.default_rng(1)):
        is_name = net(batch).argmax(-1).numpy() > 0
        characters, _, labels, _ = np.moveaxis(batch.numpy(), -1, 0)
        begins = np.isin(labels, [1, 3])
        names += begins.sum()
        found += (begins & is_name).sum()
        wrong = is_name & (labels == 0) & (characters > 0)
        mistaken += (wrong[:, 1:] & ~is_name[:, :-1]).sum()
    return f"{len(spans)} unknown texts: {found} of {names} persons and companies found, {mistaken} mistaken"


def pack(net, codes, pairs):
    """A line that tells which characters and pairs it knows, and then all numbers, as nameNet.ts wants them."""

    def whole(part, unit, kind="<i2"):
        return np.round(part.detach().numpy() * unit).astype(kind).tobytes()

    packed = json.dumps([codes.tolist(), pairs.tolist()]).encode() + b"\n"
    for layer in net.layers:
        # Two rows of weights become one of pairs.
        weights = layer.weight.permute(2, 1, 0).reshape(-1, 2, WIDTH).transpose(1, 2)
        packed += whole(weights, WEIGHT_UNIT) + whole(layer.bias, LAYER_UNIT * WEIGHT_UNIT, "<i4")
    packed += whole(net.first.bias, LAYER_UNIT)
    packed += whole(net.last.weight.T, WEIGHT_UNIT) + whole(net.last.bias, WEIGHT_UNIT)
    packed += whole(net.first.weight.permute(2, 1, 0), WEIGHT_UNIT)
    packed += whole(net.characters.weight, WEIGHT_UNIT) + whole(net.words.weight, WEIGHT_UNIT)
    # Of pairs less exact numbers are enough, and make a smaller file.
    return packed + whole(torch.round(net.pairs.weight * 64) / 64, WEIGHT_UNIT)


def write(packed):
    compress = "process.stdout.write(zlib.brotliCompressSync(fs.readFileSync(0)))"
    file = subprocess.run(["node", "-e", compress], input=packed, stdout=subprocess.PIPE, check=True)
    (PROJECT / "data/net.br").write_bytes(file.stdout)


def unpack():
    """The net in data/net.br, with the characters and pairs that it knows. The reverse of `pack`."""
    expand = "process.stdout.write(zlib.brotliDecompressSync(fs.readFileSync(0)))"
    file = (PROJECT / "data/net.br").read_bytes()
    packed = subprocess.run(["node", "-e", expand], input=file, stdout=subprocess.PIPE, check=True).stdout
    start = packed.index(b"\n") + 1
    codes, pairs = (np.array(known) for known in json.loads(packed[:start]))
    net = Net(len(codes) + 2, len(pairs))

    def fill(part, unit, shape, order=None, kind="<i2"):
        nonlocal start
        numbers = np.frombuffer(packed, kind, part.numel(), start).astype(np.float32) / unit
        start += numbers.size * np.dtype(kind).itemsize
        whole = torch.from_numpy(numbers).reshape(shape)
        part.data.copy_(whole.permute(order) if order else whole)

    for layer in net.layers:
        numbers = torch.empty(3 * WIDTH // 2, WIDTH, 2)
        fill(numbers, WEIGHT_UNIT, numbers.shape)
        layer.weight.data.copy_(numbers.transpose(1, 2).reshape(3, WIDTH, WIDTH).permute(2, 1, 0))
        fill(layer.bias, LAYER_UNIT * WEIGHT_UNIT, (WIDTH,), kind="<i4")
    fill(net.first.bias, LAYER_UNIT, (WIDTH,))
    fill(net.last.weight, WEIGHT_UNIT, (WIDTH, LABELS), (1, 0))
    fill(net.last.bias, WEIGHT_UNIT, (LABELS,))
    fill(net.first.weight, WEIGHT_UNIT, (2 * REACH + 1, CHARACTER + WORD + PAIR, WIDTH), (2, 1, 0))
    for part in (net.characters, net.words, net.pairs):
        fill(part.weight, WEIGHT_UNIT, part.weight.shape)
    return net, codes, pairs


def learn_further(net, rows, spans, codes, pairs):
    further, further_spans = read_texts("further")
    number(further, codes, pairs)
    pieces = [(start + len(rows), end + len(rows), seen) for start, end, seen in cut(further_spans)]
    old = list(cut(spans))
    chosen = np.random.default_rng(1).choice(len(old), min(len(old), OLD_SHARE * len(pieces)), replace=False)
    before = {name: numbers.clone() for name, numbers in net.state_dict().items()}
    learn(net, np.concatenate([rows, further]), pieces + [old[at] for at in chosen], 1, FURTHER_STEP)
    net.load_state_dict(
        {name: torch.lerp(before[name], numbers, NEW_SHARE) for name, numbers in net.state_dict().items()}
    )


def main():
    torch.manual_seed(0)
    goes_on = sys.argv[1:] == ["further"]
    rows, spans = read_texts("known")
    unknown, unknown_spans = read_texts("unknown")
    net, codes, pairs = unpack() if goes_on else (None, *count_known(rows))
    for part in (rows, unknown):
        number(part, codes, pairs)
    if goes_on:
        learn_further(net, rows, spans, codes, pairs)
    else:
        net = Net(len(codes) + 2, len(pairs))
        learn(net, rows, list(cut(spans)))
    print(measure(net, unknown, unknown_spans))
    write(pack(net, codes, pairs))


if __name__ == "__main__":
    main()

# What tools/install-packages and tools/install-page have in common; for root, who sources it.

trap 'exit 130' INT # apt fails after Ctrl-C as it does for any other reason, and would be tried again

# Runs a command that wants something from a mirror, which may be busy for a moment. Of its complaints, which come once for
# each package, it tells the first kinds.
again() {
    local pause complaints
    for pause in 5 15 30 60 ""; do
        complaints=$("$@" 2>&1 >/dev/null) && return
        sed -E '/^.: Some .*failed/d; s/^[EW]: (Failed to fetch [^ ]* +)?//; s/(Unable to locate package) .*/\1s/' \
            <<<"$complaints" | awk '!said[$0]++ && ++lines < 4' >&2
        # One that has just been switched on, or fails for a moment, gets its twenty seconds.
        if [[ $pause != @(5|15) && $complaints = *@(resolving|unreachable)* ]]; then
            echo "Without a network nothing can be installed." >&2
            return 1
        fi
        [ "$pause" ] || return 1
        echo "Once more in $pause seconds." >&2
        sleep "$pause"
    done
}

# Somebody else may be installing, as a new system does by itself.
wait_for_others() {
    local place owner said=
    for place in /var/lib/dpkg/lock{-frontend,} /var/lib/apt/lists/lock /var/cache/apt/archives/lock; do
        while owner=$(awk -v "end=:$(stat -c %i "$place" 2>/dev/null)$" '$2 == "POSIX" && $6 ~ end { print $5 }' /proc/locks) &&
            [ "$owner" ]; do
            [ "$said" ] || echo "Waiting until $(cat "/proc/$owner/comm" 2>/dev/null || echo "somebody else") has installed its packages"
            said=yes
            sleep 1
        done
    done
}

get_packages() {
    apt-get -o Acquire::Retries=0 -o DPkg::Lock::Timeout=600 install -y -qq --no-install-recommends "$@"
}
fetch_packages() {
    local lists said
    dpkg --configure -a # an installation that was cut off, with its terminal perhaps
    export LC_ALL=C     # for whoever reads the complaints
    # It fails for a single foreign source whose key has expired, though Debian's lists have come.
    lists=$(apt-get -o Acquire::Retries=0 update -qq 2>&1) || true
    said=$(get_packages --download-only "$@" 2>&1) && return
    [[ $said = *"Failed to fetch"* ]] || said=$lists$'\n'$said # without lists there are no such packages
    echo "$said" >&2
    return 1
}
install() {
    local -x DEBIAN_FRONTEND=noninteractive
    wait_for_others
    again fetch_packages "$@"
    echo "The packages have come, and are put in their places. Ctrl-C waits for a good moment."
    again get_packages "$@"
}
